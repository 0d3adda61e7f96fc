import { box, oval, rise, shape } from '../shapes.mjs';
import { during, errand } from './camera.mjs';
import { carAt, street } from './street.mjs';

/** When the car backs out to the street, is there, turns in again, and stands. */
const TRIP = [0.12, 0.25, 0.7, 0.83];

/** It leaves to the left, and comes back from the right. */
function onRoad(at, isNight) {
  if (!during(at, TRIP[1], TRIP[2])) return '';
  const x = 766 - 1300 * rise(0.27, 0.35, at) + (at > 0.5 ? 2800 - 1500 * rise(0.6, 0.68, at) : 0);
  // Seen from the front it is narrow.
  const turned = 0.4 + 0.6 * (rise(TRIP[1], 0.27, at) - rise(0.68, TRIP[2], at));
  return `<g transform="translate(925 30) scale(${turned.toFixed(2)} 1) translate(-925 0)">${carAt(x, '#e4574a', isNight)}</g>`;
}

function familyCar(at, { dark, shade }, isNight) {
  const { way } = errand(at, TRIP);
  if (way === 1) return '';
  const car = isNight ? ['#6d7390', '#4d5470'] : ['#e4574a', '#b83f3d'];
  const lamp = isNight ? (way ? '#fff3cf' : '#c5cadd') : '#fff6dd';
  return (
    // Smaller towards the horizon.
    `<g transform="translate(925 372) scale(${(1 / (1 + 3.2 * way)).toFixed(4)}) translate(-925 -372)">` +
    oval(900, 906, 300, 40, dark, `opacity="${shade + 0.1}"`) +
    `<path d="M650 800Q650 720 716 704L770 590Q786 562 822 562H978Q1014 562 1030 590L1084 704Q1150 720 1150 800V868H650Z" fill="${car[0]}"/>` +
    shape([792, 604, 1008, 604, 1056, 700, 744, 700], isNight ? '#27304f' : '#bfe3f2') +
    box(650, 798, 500, 74, car[1], 'rx="14"') +
    box(800, 806, 200, 40, isNight ? '#8e93ae' : '#f7f2e6', 'rx="6"') +
    box(672, 742, 92, 34, lamp, 'rx="15"') +
    box(1036, 742, 92, 34, lamp, 'rx="15"') +
    box(686, 868, 84, 46, dark, 'rx="12"') +
    box(1030, 868, 84, 46, dark, 'rx="12"') +
    '</g>'
  );
}

export const drawDrive = (at, isNight) => street(at, isNight, onRoad, familyCar);
