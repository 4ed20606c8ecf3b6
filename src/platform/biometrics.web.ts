import type {SensorKind} from './biometrics';

declare global {
  interface Window {
    /** A sensor that a test puts into the page, and what its check answers. */
    biometrics?: {kind: SensorKind; recognises: boolean};
  }
}

export async function sensorKind(): Promise<SensorKind> {
  return window.biometrics?.kind ?? 'none';
}

export async function checkPerson(_text: string): Promise<boolean> {
  return window.biometrics?.recognises ?? false;
}
