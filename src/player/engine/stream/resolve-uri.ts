const HAS_SCHEME = /^[a-z][a-z0-9+.-]*:/i;
const ORIGIN = /^([a-z][a-z0-9+.-]*:)\/\/[^/?#]+/i;

/** The absolute address of a reference in a playlist that came from `base`. */
export function resolveUri(reference: string, base: string): string {
  if (HAS_SCHEME.test(reference)) return reference;
  const [origin = '', scheme = ''] = ORIGIN.exec(base) ?? [];
  if (reference.startsWith('//')) return scheme + reference;
  if (reference.startsWith('/')) return origin + reference;
  const path = base.slice(origin.length).replace(/[?#].*$/s, '');
  const folder = path.slice(0, path.lastIndexOf('/') + 1) || '/';
  // A signature may hold slashes and dots of its own.
  const tail = /[?#].*$/s.exec(reference)?.[0] ?? '';
  const segments: string[] = [];
  for (const segment of `${folder}${reference.slice(0, reference.length - tail.length)}`.split('/')) {
    if (segment === '.') continue;
    if (segment !== '..') segments.push(segment);
    else if (segments.length > 1) segments.pop();
  }
  return origin + segments.join('/') + tail;
}
