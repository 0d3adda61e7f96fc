import { device } from '@/device';

/** The device as the service knows it. */
export interface DevicePersona {
  label: string;
  model: string;
  modelCode?: string;
  uid: string;
}

const { manufacturer, model, uid, appVersion } = device().facts;

export const devicePersona: DevicePersona = { label: manufacturer, model, uid };

export const APP_VERSION = appVersion;
