/*
 * Gives each admitted peer a random secret and lets a WebSocket through only when its handshake
 * carries one of them. The map joins secret, peer and open sockets, so that revoking can find all
 * three. Every message goes to the peer together with the send function of the socket it came on.
 */
import { randomBytes } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import type { Peer } from '../channel/peer';
import { socketProtocol } from '../origin';

export interface Admission {
  secret: string;
  revoke(): void;
}

const maxMessageBytes = 2 ** 30;
const invalidData = 1007;

/** Connects each socket to the one peer that its secret was made for. */
export class ChannelSockets {
  private readonly admitted = new Map<string, { peer: Peer; sockets: Set<WebSocket> }>();
  private readonly server = new WebSocketServer({
    noServer: true,
    maxPayload: maxMessageBytes,
    // The chosen protocol is the fixed name, which keeps the secret out of the handshake's answer.
    handleProtocols: () => socketProtocol,
  });

  admit(peer: Peer): Admission {
    const secret = randomBytes(32).toString('hex');
    const sockets = new Set<WebSocket>();
    this.admitted.set(secret, { peer, sockets });
    return {
      secret,
      revoke: () => {
        // The secret goes first, so that no new socket can join while the present ones are being
        // cut.
        this.admitted.delete(secret);
        peer.disconnect();
        for (const socket of sockets) socket.terminate();
      },
    };
  }

  /** Answers false, leaving the connection alone, when the request has no valid secret. */
  upgrade(request: IncomingMessage, connection: Duplex, head: Buffer): boolean {
    // The header reads "protocol, secret", so the secret is the second item.
    const secret = request.headers['sec-websocket-protocol']?.split(',')[1]?.trim();
    const entry = this.admitted.get(secret ?? '');
    if (!entry) return false;

    this.server.handleUpgrade(request, connection, head, (socket) => {
      const transmit = (bytes: Uint8Array) => socket.send(bytes);
      entry.sockets.add(socket);
      entry.peer.connect(transmit);
      socket.on('message', (bytes: Buffer) => {
        // Messages that still arrive once closing has begun are dropped.
        if (socket.readyState !== socket.OPEN) return;
        try {
          entry.peer.receive(bytes, transmit);
        } catch {
          socket.close(invalidData);
        }
      });
      socket.on('error', () => socket.terminate());
      socket.on('close', () => {
        entry.sockets.delete(socket);
        entry.peer.disconnect(transmit);
      });
    });
    return true;
  }
}
