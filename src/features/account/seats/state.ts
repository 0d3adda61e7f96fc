import { useCallback, useMemo } from 'react';
import { faultCopy, hostNow, useLatest, useTexts } from '@/foundation';
import { requestApprove } from '@/kit';
import {
  useApiAgent,
  useClockText,
  useDayText,
  useDeps,
  useMutation,
  useQuery,
  useQueryClient,
  zoneOfStyle,
} from '@/state';
import { SEAT_COPY } from './copy';
import {
  dropSeat,
  isHereSeat,
  orderSeats,
  SEATS_KEY,
  type Seat,
  seatCaption,
  seatDay,
  seatPlace,
  seatsQuery,
  seatTally,
  withoutSeat,
} from './seats';

const DAY_COPY = { today: SEAT_COPY.activeToday, yesterday: SEAT_COPY.activeYesterday, earlier: SEAT_COPY.activeOn };

/** What a screen draws for one device. */
export interface SeatLine {
  seat: Seat;
  name: string;
  caption: string;
  /** The device on which the application runs. */
  here: boolean;
  /** It is being removed. */
  busy: boolean;
}

export function useSeats() {
  return useQuery(seatsQuery(useApiAgent()));
}

export function useHereUid(): string | null {
  return useDeps().session.callerCard().hardware?.uid ?? null;
}

/** The removed device leaves the list; nothing is fetched for it. */
export function useDropSeat() {
  const agent = useApiAgent();
  const cache = useQueryClient();
  return useMutation({
    mutationFn: (id: number) => dropSeat(agent, id),
    onSuccess: (_, id) => {
      cache.setQueryData<Seat[]>(SEATS_KEY, (seats) => seats && withoutSeat(seats, id));
    },
  });
}

function useSeatCaption(): (seat: Seat) => string {
  const t = useTexts();
  const { clock, style } = useClockText();
  const day = useDayText();
  return useCallback(
    (seat) => {
      const { lastSeenMs, ip } = seat;
      const when = lastSeenMs !== null && DAY_COPY[seatDay(lastSeenMs, hostNow(), zoneOfStyle(style))];
      return seatCaption([
        when && lastSeenMs !== null ? t(when, { time: clock(lastSeenMs), day: day(lastSeenMs) }) : null,
        ip && t(SEAT_COPY.address, { ip }),
        seatPlace(seat),
      ]);
    },
    [t, clock, style, day],
  );
}

/** Everything that a screen of the account's devices asks and does. */
export function useSeatsDesk() {
  const t = useTexts();
  const { data: seats, isLoading, isError, refetch } = useSeats();
  const hereUid = useHereUid();
  const caption = useSeatCaption();
  const { mutate, isPending, variables, error } = useDropSeat();
  const busyId = isPending ? variables : null;
  const lines = useMemo(
    () =>
      orderSeats(seats ?? [], hereUid).map(
        (seat): SeatLine => ({
          seat,
          name: seat.name ?? t(SEAT_COPY.unnamed),
          caption: caption(seat),
          here: isHereSeat(seat, hereUid),
          busy: seat.id === busyId,
        }),
      ),
    [seats, hereUid, t, caption, busyId],
  );
  const latest = useLatest(isPending);
  const ask = useCallback(
    ({ seat, name, here }: SeatLine) => {
      if (here || latest.current) return;
      requestApprove({
        title: t(SEAT_COPY.askTitle),
        message: t(SEAT_COPY.askBody, { name }),
        approveLabel: t(SEAT_COPY.askYes),
        destructive: true,
        onApprove: () => mutate(seat.id),
      });
    },
    [t, mutate, latest],
  );
  return {
    lines,
    tally: seatTally(seats),
    loading: isLoading,
    failed: isError && !seats,
    retry: useCallback(() => void refetch(), [refetch]),
    ask,
    busy: isPending,
    dropError: error && faultCopy(error, t(SEAT_COPY.dropFailed)),
  };
}
