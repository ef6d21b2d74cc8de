/*
 * Hands out random secrets and takes each back once: issuing stores it, taking deletes it and
 * reports whether it was there.
 */
import { makeSecret } from './secrets';

/** Each opens something once. */
export class OneTimeSecrets {
  private readonly secrets = new Set<string>();

  issue(): string {
    const secret = makeSecret();
    this.secrets.add(secret);
    return secret;
  }

  take(secret: string): boolean {
    return this.secrets.delete(secret);
  }
}
