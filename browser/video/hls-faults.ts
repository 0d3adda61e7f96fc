import type { ErrorData } from 'hls.js';
import type { NativeErrorEvent } from '@/device';

/** The codes by which the system engine names its errors. */
export const FAULT = {
  behindLiveWindow: '21002',
  noConnection: '22001',
  timeout: '22002',
  badStatus: '22004',
  fileNotFound: '22005',
  malformed: '23001',
  malformedPlaylist: '23002',
  unsupported: '23003',
  decoderStart: '24001',
  decoding: '24003',
  unsupportedFormat: '24005',
} as const;

export type MediaFault = NonNullable<NativeErrorEvent['error']>;

export function fault(errorCode: string, errorString: string, status?: number): MediaFault {
  return { errorCode, errorString, ...(status && { errorException: `Response code: ${status}` }) };
}

const DETAILS: Record<string, string> = {
  manifestParsingError: FAULT.malformedPlaylist,
  levelParsingError: FAULT.malformedPlaylist,
  manifestIncompatibleCodecsError: FAULT.unsupportedFormat,
  bufferAddCodecError: FAULT.decoderStart,
  bufferIncompatibleCodecsError: FAULT.unsupportedFormat,
  fragParsingError: FAULT.malformed,
  bufferAppendError: FAULT.decoding,
  bufferAppendingError: FAULT.decoding,
};

/** A fatal error of the stream library, told as the system engine would. */
export function streamFault({ type, details, response, error }: ErrorData): MediaFault {
  const said = `${details}: ${error?.message ?? ''}`;
  if (response?.code && response.code >= 400) return fault(FAULT.badStatus, said, response.code);
  const known = DETAILS[details];
  if (known) return fault(known, said);
  if (/timeout/i.test(details)) return fault(FAULT.timeout, said);
  if (type === 'networkError') return fault(FAULT.noConnection, `Cannot connect to the server (${said})`);
  return fault(FAULT.decoding, said);
}

/** An error of the video element itself. */
export function elementFault(error: MediaError | null): MediaFault {
  const code = error?.code === MediaError.MEDIA_ERR_SRC_NOT_SUPPORTED ? FAULT.unsupported : FAULT.decoding;
  return fault(code, error?.message ?? 'The video failed');
}
