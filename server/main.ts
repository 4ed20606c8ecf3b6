import {createServer} from './server';

const {PORT = '8090', HOST = '0.0.0.0', WEB_DIR = 'dist/web'} = process.env;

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
