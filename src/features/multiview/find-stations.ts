interface Named {
  name: string;
}

const MARKS = /[\u0300-\u036f]/g;

/** Folded names are kept: lists hold thousands of stations, and every typed letter searches them all. */
const folded = new WeakMap<Named, string>();

/** As a viewer types it: without accents, capitals and blanks around it. */
export const foldName = (text: string): string => text.normalize('NFD').replace(MARKS, '').toLowerCase().trim();

function foldedName(station: Named): string {
  let name = folded.get(station);
  if (name === undefined) {
    name = foldName(station.name);
    folded.set(station, name);
  }
  return name;
}

export function findStations<Station extends Named>(stations: readonly Station[], search: string): readonly Station[] {
  const wanted = foldName(search);
  return wanted ? stations.filter((station) => foldedName(station).includes(wanted)) : stations;
}
