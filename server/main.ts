import {createServer} from './server';

const PORT = process.env.PORT ?? '8090';
// Phones in the same network can reach the server, but only this computer can use the control requests.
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
