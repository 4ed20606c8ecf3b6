import type {FastifyInstance, FastifyRequest} from 'fastify';

import {timeNow} from './clock';
import type {Data, Fault, LoggedRequest} from './data';
import {bearerOf, readToken} from './tokens';

declare module 'fastify' {
  interface FastifyRequest {
    fault?: Fault;
    logged?: LoggedRequest;
  }
}

/** By the global timer, because a test may replace that. */
const wait = (milliseconds = 0) => new Promise((resolve) => setTimeout(resolve, milliseconds));

const withoutEnd = (path: string) => path.replace(/^\/?(v1\/)?/, '/').replace(/(?<=.)\/$/, '');

/** Takes the next fault for this request. Each fault counts down when it is used. */
function takeFault(data: Data, method: string, path: string): Fault | undefined {
  const fault = data.faults.find(
    (one) =>
      (one.method ?? method).toUpperCase() === method &&
      (one.path === undefined || withoutEnd(one.path) === path),
  );
  if (fault && --fault.times <= 0) data.faults.splice(data.faults.indexOf(fault), 1);
  return fault;
}

/** Releases all held answers, including those that weren't requested yet. */
export function letAnswersGo(data: Data): void {
  data.faults = data.faults.filter(({hold}) => !hold);
  for (const letGo of data.heldAnswers.splice(0)) letGo();
}

function pathOf(request: FastifyRequest): string {
  return withoutEnd(request.url.split('?')[0]!);
}

/** Records every request, and causes the faults that a test has asked for. */
export function logAndFaults(app: FastifyInstance, data: Data): void {
  app.addHook('onRequest', async (request) => {
    const token = bearerOf(request.headers.authorization);
    request.logged = {
      number: data.requests.length + 1,
      time: timeNow(),
      method: request.method,
      path: pathOf(request),
      query: request.query,
      body: undefined,
      user_id: readToken(token, data.tokenKey)?.user_id ?? 0,
    };
    data.requests.push(request.logged);
  });

  app.addHook('preValidation', async (request, reply) => {
    if (request.logged) request.logged.body = request.body;
    const fault = takeFault(data, request.method, pathOf(request));
    request.fault = fault;
    if (fault?.drop === true) {
      await wait(fault.delayMs);
      reply.hijack();
      reply.raw.destroy();
    } else if (fault && (fault.status !== undefined || fault.body !== undefined)) {
      return reply.code(fault.status ?? 200).send(fault.body ?? 'failed as a test has asked');
    }
  });

  app.addHook('onSend', async (request, reply, payload) => {
    const {fault} = request;
    if (fault?.delayMs) await wait(fault.delayMs);
    if (fault?.hold) await new Promise<void>((letGo) => data.heldAnswers.push(letGo));
    if (fault?.drop) {
      reply.raw.destroy();
      await wait(); // until it is closed, or the answer would still arrive
    }
    return payload;
  });

  app.addHook('onResponse', async (request, reply) => {
    if (request.logged && !request.fault?.drop) request.logged.status = reply.statusCode;
  });
}
