import { useMemo } from 'react';
import { useViewers } from '@/features/viewers/queries';
import type { RecruitOffer } from '@/features/viewers/records.types';
import { useTexts, useTextsLanguage } from '@/foundation';
import { passSeal, useActiveViewer, useApiAgent, useMutation, usePassFrame, useQuery } from '@/state';
import { dialBookQuery } from './dials';
import { offerOf, recruitRowNote } from './offer';
import { sendRecruit } from './wire';

export function useDialBook() {
  return useQuery(dialBookQuery(useApiAgent()));
}

export function useSendRecruit() {
  const agent = useApiAgent();
  const pass = usePassFrame();
  const seal = useMemo(() => passSeal(pass), [pass]);
  return useMutation({
    retry: false,
    mutationFn: (friend: { name: string; phone: string }) =>
      sendRecruit(agent, seal, { username: pass?.username ?? '', ...friend }),
  });
}

export function useRecruitOffer(): RecruitOffer | null {
  const { data: roster } = useViewers();
  return offerOf(roster, useActiveViewer().viewer);
}

export function useRecruitNote(offer: RecruitOffer | null): string | null {
  return recruitRowNote(offer, useTexts(), useTextsLanguage());
}
