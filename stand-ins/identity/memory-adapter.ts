import type { Adapter, AdapterPayload } from 'oidc-provider';

/** Sessions, grants and codes of one kind. They last as long as the process; the provider checks their expiry. */
export class MemoryAdapter implements Adapter {
  private readonly entries = new Map<string, AdapterPayload>();

  async upsert(id: string, payload: AdapterPayload) {
    this.entries.set(id, payload);
  }

  async find(id: string) {
    return this.entries.get(id);
  }

  async findByUid(uid: string) {
    return this.entries.values().find((entry) => entry.uid === uid);
  }

  async findByUserCode(userCode: string) {
    return this.entries.values().find((entry) => entry.userCode === userCode);
  }

  async consume(id: string) {
    const entry = this.entries.get(id);
    if (entry) entry.consumed = Math.floor(Date.now() / 1000);
  }

  async destroy(id: string) {
    this.entries.delete(id);
  }

  async revokeByGrantId(grantId: string) {
    for (const [id, entry] of this.entries) if (entry.grantId === grantId) this.entries.delete(id);
  }
}
