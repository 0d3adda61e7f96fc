import { ODD_STATIONS } from './odd-stations.ts';

export interface StationGroup {
  id: number;
  name: string;
  parts: string[];
  stations: string[];
  shows: string[];
}

/** Channels that show one sport all day. */
export const SPORT_ON: Record<string, string> = {
  'Arena One': 'Football',
  'Arena Two': 'Football',
  'Centre Court': 'Tennis',
  'Pit Lane': 'Motor racing',
};

const TOWNS = ['Ash', 'Birch', 'Cold', 'Dun', 'Elm', 'Fern', 'Gold', 'Hazel', 'Iron', 'Kirk'].flatMap((start) =>
  ['bridge', 'field', 'haven', 'mouth', 'wick'].map((end) => start + end),
);

export const GROUPS: StationGroup[] = [
  {
    id: 201,
    name: 'News',
    parts: ['World', 'Business'],
    stations: ['Meridian News', 'Harbour 24', 'Ledger Business', 'Weatherglass', 'Parliament Square', 'Europa Report'],
    shows: [
      'Morning Briefing',
      'The Hour',
      'Markets at Noon',
      'World in Focus',
      'The Weather Room',
      'Evening Edition',
      'Late Desk',
      'Correspondents',
    ],
  },
  {
    id: 202,
    name: 'Entertainment',
    parts: ['Series', 'Shows'],
    stations: ['Studio Nord', 'Kite', 'Channel Aurora', 'Parlour', 'Encore Two', 'The Attic'],
    shows: [
      'Breakfast Sofa',
      'Quiz Street',
      'The Antique Van',
      'Kitchen Duel',
      'House Swap',
      'Talk of the Town',
      'Late with Lindqvist',
      'Dance Hall',
    ],
  },
  {
    id: 203,
    name: 'Cinema',
    parts: ['Classics', 'Premieres'],
    stations: ['Silverscreen', 'Matinée', 'Midnight Reel', 'Cinema Deluxe', 'Black & White'],
    shows: [
      'Feature: The Long Harbour',
      'Feature: Nine Doors',
      'Short Films',
      'Behind the Camera',
      'Feature: Winter Engine',
      'Feature: The Glass Orchard',
    ],
  },
  {
    id: 204,
    name: 'Sport',
    parts: ['Football', 'Motor'],
    stations: ['Arena One', 'Arena Two', 'Fairway', 'Pit Lane', 'Centre Court', 'Summit Sport'],
    shows: [
      'Match Day',
      'Highlights',
      'The Training Ground',
      'Legends',
      'Grand Prix Weekend',
      'Studio Sport',
      'Extra Time',
    ],
  },
  {
    id: 205,
    name: 'Kids',
    parts: ['Cartoons', 'Learning'],
    stations: ['Button TV', 'Marmalade', 'Tick-Tock', 'Little Comet'],
    shows: [
      'Hedgehog Hour',
      'Letters on Parade',
      'Robot Workshop',
      'Story Blanket',
      'The Snail Express',
      'Sing with Sparrows',
    ],
  },
  {
    id: 206,
    name: 'Documentary',
    parts: ['Nature', 'History'],
    stations: ['Wild Atlas', 'Deep Blue', 'Chronicle', 'Engine Room', 'Night Sky'],
    shows: [
      'Life on the Reef',
      'Great Bridges',
      'The Salt Road',
      'Animal Architects',
      'Lost Workshops',
      'Beyond the Ice',
      'Machines That Changed Us',
    ],
  },
  {
    id: 207,
    name: 'Music',
    parts: ['Pop', 'Classical'],
    stations: ['Vinyl', 'Nocturne', 'Backbeat', 'Club Orbit'],
    shows: ['Top Forty', 'The Ferry House Sessions', 'Chamber Hour', 'Slow Grooves', 'New Voices', 'Soundcheck'],
  },
  // Hundreds, as many services have them.
  {
    id: 208,
    name: 'Regional',
    parts: ['North', 'South'],
    stations: TOWNS.flatMap((town) => ['TV', 'Today', '24', 'Plus', 'Life', 'Sport'].map((kind) => `${town} ${kind}`)),
    shows: [
      'Round the Town',
      'Town Council',
      'Market Day',
      'Roads and Trains',
      'The Allotment',
      'Local Heroes',
      'Sunday Match',
      'Looking Back',
    ],
  },
  {
    id: 209,
    name: 'Community',
    parts: [],
    stations: ODD_STATIONS,
    shows: ['Open Mic', 'Neighbours Cook', 'The Notice Board', 'Choir Practice', 'Repair Café', 'Night Bus'],
  },
  // Its channels are on air in winter only.
  { id: 210, name: 'Seasonal', parts: [], stations: [], shows: [] },
];
