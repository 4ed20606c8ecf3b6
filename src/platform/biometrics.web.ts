import type {SensorKind} from './biometrics';

/** A browser has no sensor that the app could trust. */
export const sensorKind = async (): Promise<SensorKind> => 'none';
export const checkPerson = async (_text: string): Promise<boolean> => false;
