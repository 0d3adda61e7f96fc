import { freshViewer, type Viewer } from '../accounts.ts';
import { DONE, isRecord, type MemberExchange, Refusal, textIn } from '../exchange.ts';
import { picture } from '../hosts.ts';
import type { RouteTable } from '../router.ts';

const VIEWER_CAP = 5;
const NAME_LIMIT = 60;

const EMBLEM_SHELVES = [
  { id: 1, name: 'Landscapes', weight: 3, emblems: [17, 18, 19, 20, 21, 22, 23, 24] },
  { id: 2, name: 'Animals', weight: 1, emblems: [1, 2, 3, 4, 5, 6, 7, 8] },
  { id: 3, name: 'Still to come', weight: 0, emblems: [] },
  { id: 4, name: 'Colours', weight: 2, emblems: [9, 10, 11, 12, 13, 14, 15, 16] },
];

const emblem = (id: number) => ({ id, url: picture(`emblem/${id}.svg`) });

function viewerRow({ number, name, type, birthDate, emblem: id, avatar, settings }: Viewer) {
  return {
    profile_number: number,
    name,
    type,
    birth_date: birthDate,
    profile_emblem: id === null ? null : emblem(id),
    avatar: avatar ? picture(avatar) : null,
    settings: { ...settings, invitation_offer: { active: true, days_count: 7 } },
  };
}

/** Takes what a viewer's form sends; the account stays as it was when something is missing. */
function fill(viewer: Viewer, body: unknown): Viewer {
  const name = textIn(body, 'name').trim().slice(0, NAME_LIMIT);
  if (!name || !isRecord(body)) throw new Refusal(400, 'A name is missing');
  if (typeof body.emblem_id === 'number') viewer.emblem = body.emblem_id;
  viewer.name = name;
  viewer.type = body.type === 'kids' ? 'kids' : 'regular';
  viewer.birthDate = viewer.type === 'kids' ? textIn(body, 'birth_date') || null : null;
  return viewer;
}

function viewerOf({ account, parts }: MemberExchange): Viewer {
  const viewer = account.viewers.find(({ number }) => String(number) === parts.number);
  if (!viewer) throw new Refusal(404, 'No such viewer');
  return viewer;
}

export const viewerRoutes: RouteTable<MemberExchange> = {
  'GET profiles/list': ({ account }) => ({ data: account.viewers.map(viewerRow) }),
  'POST profiles/list': ({ account, body }) => {
    if (account.viewers.length >= VIEWER_CAP) throw new Refusal(400, 'This account has no room for another viewer');
    const number = Math.max(0, ...account.viewers.map((viewer) => viewer.number)) + 1;
    const viewer = fill(freshViewer(number, '', 1), body);
    account.viewers.push(viewer);
    return { data: viewerRow(viewer) };
  },
  'PUT profiles/one/:number': (exchange) => {
    fill(viewerOf(exchange), exchange.body);
    return DONE;
  },
  'DELETE profiles/one/:number': (exchange) => {
    const { account } = exchange;
    const gone = viewerOf(exchange);
    account.viewers = account.viewers.filter((viewer) => viewer !== gone);
    account.memories.delete(String(gone.number));
    return DONE;
  },
  'PUT profiles/settings/:number': (exchange) => {
    if (!isRecord(exchange.body)) throw new Refusal(400, 'Settings are missing');
    viewerOf(exchange).settings = exchange.body;
    return DONE;
  },
  'GET profiles/emblems': () => ({
    data: EMBLEM_SHELVES.map(({ emblems, ...shelf }) => ({ ...shelf, avatars: { data: emblems.map(emblem) } })),
  }),
};
