import {createServer} from './server';

const PORT = process.env.PORT ?? '8090';
// Phones of the same network find it too; the control requests stay with this computer.
const HOST = process.env.HOST ?? '0.0.0.0';
const WEB_DIR = process.env.WEB_DIR ?? 'dist/web';

async function main(): Promise<void> {
  const server = await createServer({webDir: WEB_DIR});
  await server.listen({port: Number(PORT), host: HOST});
  console.log(`Local server: http://localhost:${PORT}/v1`);
}

main().catch((error: NodeJS.ErrnoException) => {
  const taken = error.code === 'EADDRINUSE';
  console.error(taken ? `Port ${PORT} is taken. Choose another one with PORT=...` : error);
  process.exit(1);
});
