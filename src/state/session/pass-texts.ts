import * as z from 'zod/mini';
import { dropTokenMembers, hasAppTexts } from '@/foundation';
import { queryOptions } from '../query/cache';
import { qk } from '../query/keys';
import { keepLexicon } from './kept-setup';
import { backendRoute, unfitReply } from './member-backend';
import type { MemberKit } from './member-kit';

/** True when new texts were stored. */
export async function refreshPassLexicon(kit: MemberKit): Promise<boolean> {
  const url = backendRoute(kit, 'translations');
  if (!url) return false;
  const reply = await kit.agent.fetchUrl({
    method: 'GET',
    url,
    quiet: true,
    wire: z.looseObject({ translations: z.nullish(z.record(z.string(), z.unknown())) }),
  });
  const translations = dropTokenMembers(reply.translations ?? {});
  if (Object.keys(translations).length === 0) return false;
  await keepLexicon(kit, translations);
  return true;
}

/** For a device that has no texts of the service yet. */
export function firstTextsQuery(kit: MemberKit) {
  return queryOptions({
    queryKey: qk.all('first-texts'),
    queryFn: async () => {
      await refreshPassLexicon(kit);
      if (hasAppTexts()) return true;
      throw unfitReply('translations', 'texts under "translations"');
    },
    // The sign-in has just asked for them.
    retry: false,
    staleTime: 0,
    gcTime: 0,
  });
}
