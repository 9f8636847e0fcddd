/*
 * Turns messages into MessagePack bytes and back. What arrives is checked for the fields of its
 * type before it passes as a `WireMessage`, but arguments and values are left to their receivers.
 */
import { Packr } from 'msgpackr';

export type WireMessage =
  | { type: 'request'; id: number; name: string; args: unknown[] }
  | { type: 'event'; name: string; args: unknown[] }
  | { type: 'answer'; id: number; value: unknown }
  | { type: 'failure'; id: number; text: string };

/**
 * Binary data is copied out of the received bytes instead of remaining a view of them.
 */
const packr = new Packr({ moreTypes: true, copyBuffers: true });

export function encode(message: WireMessage): Uint8Array {
  return packr.pack(message);
}

function isWireMessage(message: Partial<Record<string, unknown>>): message is WireMessage {
  const hasId = typeof message['id'] === 'number';
  const isCall = typeof message['name'] === 'string' && Array.isArray(message['args']);
  switch (message['type']) {
    case 'request':
      return hasId && isCall;
    case 'event':
      return isCall;
    case 'answer':
      // The value goes unchecked, as a handler may well return nothing.
      return hasId;
    case 'failure':
      return hasId && typeof message['text'] === 'string';
    default:
      return false;
  }
}

export function decode(bytes: Uint8Array): WireMessage {
  const message: Partial<Record<string, unknown>> | undefined = packr.unpack(bytes);
  if (!message || !isWireMessage(message)) throw new Error('Malformed message');
  return message;
}

/** A text stays as it is and an error becomes "<kind>: <message>". */
export function failureText(failure: unknown): string {
  const text = String(failure);
  // A plain object would only read "[object Object]", so `{ code: 5 }` becomes `{"code":5}`. One
  // that refers to itself cannot be written as JSON and keeps the bare text.
  if (text !== '[object Object]') return text;
  try {
    return JSON.stringify(failure);
  } catch {
    return text;
  }
}
