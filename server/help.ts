import type {FastifyInstance} from 'fastify';

/** A stand-in for the help page on the makers' website. */
export function helpPage(app: FastifyInstance): void {
  app.get('/help', (_request, reply) =>
    reply.type('text/html')
      .send(`<!doctype html><meta name="viewport" content="width=device-width"><title>Help</title>
<style>body{font:18px/1.5 sans-serif;margin:24px;max-width:600px}</style><h1>Frequently Asked Questions</h1>
<h2>What if the phone is offline?</h2><p>Go on. The app keeps every entry, and sends it later.</p>`),
  );
}
