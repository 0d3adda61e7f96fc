import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { HOSTS, type HostKind } from './hosts.ts';
import { serve } from './server.ts';

interface CallOptions {
  method?: string;
  body?: unknown;
  headers?: Record<string, string>;
}

/** A small caller for tests: knows the service's addresses and carries a bearer once it has signed in. */
export class DemoClient {
  bearer = '';
  private readonly server: Server;

  private constructor(server: Server) {
    this.server = server;
  }

  static async start(): Promise<DemoClient> {
    return new DemoClient(await serve(0));
  }

  get origin(): string {
    return `http://127.0.0.1:${(this.server.address() as AddressInfo).port}`;
  }

  stop(): void {
    this.server.closeAllConnections();
    this.server.close();
  }

  raw(path: string, { method = 'GET', body, headers }: CallOptions = {}): Promise<Response> {
    return fetch(this.origin + path, { method, headers, body: body === undefined ? undefined : JSON.stringify(body) });
  }

  call(host: HostKind, path: string, options: CallOptions = {}): Promise<Response> {
    const headers: Record<string, string> = { ...options.headers };
    if (this.bearer && !headers.authorization) headers.authorization = this.bearer;
    return this.raw(`/~${HOSTS[host]}/${path}`, { ...options, headers });
  }

  /** The reply's "data" of an authorised read on the main host. */
  // biome-ignore lint/suspicious/noExplicitAny: tests read replies freely
  async data(path: string, headers?: Record<string, string>): Promise<any> {
    const reply = await this.call('api', `api/${path}`, { headers });
    if (!reply.ok) throw new Error(`${path} answered ${reply.status}`);
    return ((await reply.json()) as { data: unknown }).data;
  }

  write(method: string, path: string, body?: unknown, headers?: Record<string, string>): Promise<Response> {
    return this.call('api', `api/${path}`, { method, body, headers });
  }

  control(method: string, path: string, body?: unknown): Promise<Response> {
    return this.raw(`/~control/${path}`, { method, body });
  }

  async signIn(username = 'demo', password = username): Promise<void> {
    this.bearer = '';
    const reply = await this.write('POST', 'account/sign-in', { username, password });
    const { data } = (await reply.json()) as { data: Record<string, string> };
    this.bearer = `${data.token_type} ${data.access_token}`;
  }
}
