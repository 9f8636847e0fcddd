import { createHash } from 'node:crypto';
import { Hono } from 'hono';

export interface PublishedUpdate {
  version: string;
  /** The installer's content. */
  installer: string;
  /** Default: the true one. */
  sha256?: string;
}

/** The feed that packaged builds ask for a newer version. It is empty until one is published. */
export class UpdateFeed {
  published?: PublishedUpdate;

  readonly app = new Hono()
    .get('/latest.json', (context) => {
      if (!this.published) return context.body(null, 204);
      const { version, installer, sha256 = createHash('sha256').update(installer).digest('hex') } = this.published;
      return context.json({ version, url: 'installer', sha256 });
    })
    .get('/installer', (context) => (this.published ? context.text(this.published.installer) : context.notFound()));
}
