import { drawn, lands, mount, press, seek, unmount } from '@browser/react-native/testing';
import { useEffect, useLayoutEffect, useState } from 'react';
import { Text } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Focusable, requestApprove, useFocusSettled, useInFront } from '@/kit';
import { type BackGuard, type PageGuards, useLoungeEntry, useNestedBack } from '@/lounge';
import { FRAME, GRANT } from '@/state/session/session.rig';
import { bind } from '../late-page';
import { scriptedServices } from '../shell.rig';
import type { LoungeHost } from './host.types';
import { type PageRoute, ROUTES, type RouteGiven, type RouteRow } from './routes';
import { SECTIONS, type SectionRow, START_SECTION } from './sections';
import PassLoungeHost from './streaming-host';

type Recipe = { name: 'recipe'; dish: string };

let draws = 0;
let openTiles: LoungeHost['openMultiview'] | null = null;

function KitchenPage({ onCook, ...guards }: PageGuards & { onCook: (dish: string) => void }) {
  draws += 1;
  useNestedBack(guards, []);
  return <Landing name="Soup" claims={false} onPress={() => onCook('soup')} />;
}

function RecipePage({ dish, onDone }: { dish: string; onDone: () => void }) {
  return <Landing name={`Cook ${dish}`} onPress={onDone} />;
}

function Landing({ name, claims = true, onPress }: { name: string; claims?: boolean; onPress: () => void }) {
  return (
    <Focusable ref={useLoungeEntry()} hasTVPreferredFocus={useFocusSettled(claims)} onPress={onPress}>
      <Text>{name}</Text>
    </Focusable>
  );
}

function TilesPage({ backGuard, onPlayer }: { backGuard: BackGuard; onPlayer: () => void }) {
  const [asked, setAsked] = useState(false);
  useEffect(() => {
    backGuard.current = () => {
      setAsked(true);
      return true;
    };
  }, [backGuard]);
  return <Landing name={`${asked ? 'Back to ' : ''}Tile ${useInFront() ? 'sounds' : 'silent'}`} onPress={onPlayer} />;
}

let beneathPlayer: string | null = null;
vi.mock('@/player/screens/projector-page', () => ({
  default: function Player() {
    useLayoutEffect(() => {
      beneathPlayer = document.body.textContent;
    }, []);
    return null;
  },
}));

// One row each, as any feature brings them.
const kitchen: SectionRow = {
  icon: 'star',
  label: 'Kitchen',
  kept: true,
  page: bind(
    async () => ({ default: KitchenPage }),
    (host: LoungeHost) => {
      openTiles = host.openMultiview;
      return { onCook: (dish) => host.push({ name: 'recipe', dish } as unknown as PageRoute) };
    },
  ),
};
const recipe: RouteRow<Recipe> = {
  key: ({ dish }) => dish,
  page: bind(
    async () => ({ default: RecipePage }),
    ({ route, host }: RouteGiven<Recipe>) => ({ dish: route.dish, onDone: host.leave }),
  ),
};

const hostOf = ({ around }: ReturnType<typeof scriptedServices>) => around(<PassLoungeHost onSignout={() => {}} />);

function signedIn(viewer: number | null = 1) {
  const services = scriptedServices();
  services.ledger.openPass(FRAME, GRANT);
  services.ledger.setViewer(viewer);
  return services;
}

let services: ReturnType<typeof scriptedServices>;
const home = SECTIONS[START_SECTION];
beforeEach(async () => {
  Object.assign(SECTIONS, { [START_SECTION]: { ...home, page: kitchen.page }, kitchen });
  Object.assign(ROUTES, { recipe });
  services = signedIn();
  await mount(hostOf(services));
  await lands(home.label);
});
afterEach(() => {
  Object.assign(SECTIONS, { [START_SECTION]: home });
  Reflect.deleteProperty(SECTIONS, 'kitchen');
  Reflect.deleteProperty(ROUTES, 'recipe');
});

test('a row each plugs in a section and a page, and what opens above a section does not draw it again', async () => {
  await seek('Kitchen', 'ArrowDown');
  await press('Enter', 'ArrowRight');
  await lands('Soup');
  draws = 0;
  await press('Enter');
  await lands('Cook soup');
  await press('Enter');
  await lands('Soup');
  expect(draws).toBe(0);
});

test('multiview has the back key before the host, and is silent from the moment a player opens above it', async () => {
  const multiview = ROUTES.multiview;
  Object.assign(ROUTES, {
    multiview: {
      page: bind(
        async () => ({ default: TilesPage }),
        ({ host }: RouteGiven<PageRoute>) => ({
          backGuard: host.multiviewGuard,
          onPlayer: () => host.playStation({ id: '1', name: 'One' }),
        }),
      ),
    },
  });
  await press('ArrowRight');
  await lands('Soup');
  openTiles?.();
  await lands('Tile sounds');
  await press('Escape');
  await lands('Back to Tile sounds');
  await press('Enter');
  await vi.waitUntil(() => beneathPlayer !== null);
  expect(beneathPlayer).toContain('silent');
  Object.assign(ROUTES, { multiview });
});

test('a dialog ends with its session, and back closes one that is older than the page', async () => {
  const ask = () => requestApprove({ title: 'Sure?', approveLabel: 'Yes', abortLabel: 'No', onApprove: () => {} });
  ask();
  await lands('No');
  unmount();
  await mount(hostOf(services));
  await lands(home.label);
  expect(document.body.textContent).not.toContain('Sure?');

  // Asked before it is known who watches: the page comes later than the dialog.
  unmount();
  ask();
  const later = signedIn(null);
  await mount(hostOf(later));
  await lands('No');
  later.ledger.setViewer(1);
  await drawn();
  await press('Escape');
  await lands(home.label);
});
