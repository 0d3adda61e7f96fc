/** What addresses open this brand's application. */
interface LinkSettings {
  scheme: string;
  host: string;
}

const LINK = /^([a-z][a-z\d+.-]*):\/\/([^#?/]*)([^#?]*)(?:\?([^#]*))?(?:#|$)/i;
const TOKEN_FIELD = 'loginToken=';
const TOKEN = /^[\w-]{40,4096}$/;

const folded = (text: string) => text.trim().toLowerCase();

function opensHere([, scheme = '', authority = '', path]: RegExpExecArray, settings: LinkSettings): boolean {
  if (scheme.toLowerCase() !== 'https') return scheme.toLowerCase() === folded(settings.scheme);
  const host = folded(settings.host);
  return host !== '' && [host, `www.${host}`].includes(authority.toLowerCase()) && (path === '' || path === '/');
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return '';
  }
}

/** The one-time token in a link that signs somebody in; null for every other link. */
export function loginTokenFromUrl(link: string | null | undefined, settings: LinkSettings): string | null {
  const parts = LINK.exec((link ?? '').trim());
  if (!parts || !opensHere(parts, settings)) return null;
  const field = parts[4]?.split('&').find((piece) => piece.startsWith(TOKEN_FIELD));
  const token = decoded(field?.slice(TOKEN_FIELD.length) ?? '');
  return TOKEN.test(token) ? token : null;
}
