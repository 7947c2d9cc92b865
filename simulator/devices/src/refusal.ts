import { enumAPIReturnCode } from './vocabulary';

/** What a failed call of the SDK rejects with. */
export interface MorvaFailure {
  code: enumAPIReturnCode;
  message: string;
}

/** Thrown by a simulated device that won't or can't do what it was asked. */
export class Refusal extends Error {
  constructor(readonly code: enumAPIReturnCode) {
    super(enumAPIReturnCode[code]);
  }

  /** The text holds the number, which some callers look for. */
  toFailure(call: string): MorvaFailure {
    return { code: this.code, message: `${call} got Morva_SDK error ${this.code}` };
  }
}
