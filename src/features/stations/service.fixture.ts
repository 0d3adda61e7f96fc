import { HUB_FIELDS, HUB_ROUTES } from '@/features/hub/list-wire';
import { titleService } from '@/features/reels/service.fixture';
import { adoptLexicon } from '@/foundation';
import { FIELD, ROUTE } from './wire';

const named = (tokens: Record<string, string>) =>
  Object.fromEntries(Object.entries(tokens).map(([name, token]) => [token, name]));

/** A signed-in agent over a scripted service that knows channels by the names of their tables. */
export function stationService(answers: Record<string, unknown> = {}) {
  const service = titleService(answers);
  adoptLexicon({
    endpoints: named({ ...HUB_ROUTES, ...ROUTE }),
    keys: { ...named(HUB_FIELDS), ...named(FIELD) },
  });
  return service;
}
