import { type AddressInfo, connect, createServer } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';

export interface Line {
  /** How long an answer is on its way, in ms. */
  latency: number;
  /** How much comes through, in bytes a second. */
  rate: number;
}

/** A mobile network between a phone and a server on this machine. Whatever the phone asks for shares one line. */
export async function slowLine(port: number, { latency, rate }: Line) {
  let free = 0;
  const server = createServer((phone) => {
    const site = connect(port, 'localhost');
    let sent = Promise.resolve();
    site.on('data', (bytes) => {
      free = Math.max(free, Date.now() + latency) + (bytes.length / rate) * 1000;
      const arrival = free;
      sent = sent.then(() => pause(arrival - Date.now())).then(() => void phone.write(bytes));
    });
    site.on('end', () => sent.then(() => phone.end()));
    phone.pipe(site);
    phone.on('error', () => site.destroy());
    site.on('error', () => phone.destroy());
  });
  await new Promise<void>((done) => server.listen(0, done));
  return { port: (server.address() as AddressInfo).port, close: () => server.close() };
}
