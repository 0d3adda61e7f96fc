/** The site of the service in `demo/`, which the page's own server brings along. */
export const EMBEDDED_SITE: string;

/** The site of the service that the page speaks to, or an empty text: the brand's, unless the environment names another. */
export function serviceSite(): string;
