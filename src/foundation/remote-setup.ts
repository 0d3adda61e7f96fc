export const FeatureFlag = {
  IsNewNewsLogicEnabled: 'isNewNewsLogicEnabled',
  UseNewSigninParsing: 'useNewLoginParsing',
  MandatoryUpdate: 'mandatoryUpdate',
} as const;

type SetupValue = boolean | string | number;

/** Remote values from a fixed table. */
export class FixedRemoteSetup {
  readonly #values: ReadonlyMap<string, SetupValue>;

  constructor(values: Readonly<Record<string, SetupValue>> = {}) {
    this.#values = new Map(Object.entries(values));
  }

  async fetchAndActivate(): Promise<void> {}

  read<Value extends SetupValue>(key: string, type: 'boolean' | 'string' | 'number', fallback: Value): Value {
    const value = this.#values.get(key);
    return typeof value === type ? (value as Value) : fallback;
  }

  getBool(key: string, fallback = false): boolean {
    return this.read<boolean>(key, 'boolean', fallback);
  }

  getString(key: string, fallback = ''): string {
    return this.read<string>(key, 'string', fallback);
  }

  getNumber(key: string, fallback = 0): number {
    return this.read<number>(key, 'number', fallback);
  }
}
