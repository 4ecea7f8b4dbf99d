/*
 * Asks the device for the hash of a Cardano native script. The constructor checks the payload and
 * converts the whole tree of scripts through `scriptToProto`, so a malformed script fails before
 * `run` sends anything. `run` then sends the stored message in a single call and renames the field
 * of the answer.
 */
import { PROTO } from '../../../constants/index.ts';
import { CoinInfo } from '../../../data/index.ts';
import type { MessageInput } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';

export interface CardanoNativeScript {
  /** One of `CARDANO.CardanoNativeScriptType`. */
  type: number;
  /**
   * Scripts may nest to any depth, as the conversion follows this list recursively.
   */
  scripts?: CardanoNativeScript[];
  keyHash?: string;
  keyPath?: string | number[];
  requiredSignaturesCount?: number;
  /** Slots, as decimal text. */
  invalidBefore?: string;
  invalidHereafter?: string;
}

export interface CardanoNativeScriptHashParams {
  script: CardanoNativeScript;
  /** One of `CARDANO.CardanoNativeScriptHashDisplayFormat`. */
  displayFormat: number;
  /** One of `PROTO.Enum_CardanoDerivationType`. */
  derivationType?: number;
}

/**
 * Checks one script and then those inside it, so a bad value deep in the tree throws just as one
 * at the top does. Amounts stay decimal text: `5000` passes, while `05` is refused.
 */
const scriptToProto = (script: CardanoNativeScript): MessageInput<'CardanoNativeScript'> => {
  validateParams(script, [
    { name: 'type', type: 'number', obligatory: true },
    { name: 'scripts', type: 'array', allowEmpty: true },
    { name: 'keyHash', type: 'string' },
    { name: 'requiredSignaturesCount', type: 'number' },
    { name: 'invalidBefore', type: 'amount' },
    { name: 'invalidHereafter', type: 'amount' },
  ]);
  return {
    type: script.type,
    scripts: script.scripts?.map(scriptToProto),
    key_hash: script.keyHash,
    key_path: script.keyPath ? pathUtils.validatePath(script.keyPath, 3) : [],
    required_signatures_count: script.requiredSignaturesCount,
    invalid_before: script.invalidBefore,
    invalid_hereafter: script.invalidHereafter,
  };
};

export class CardanoGetNativeScriptHash extends AbstractMethod<
  CardanoNativeScriptHashParams,
  { scriptHash: string }
> {
  private readonly params: MessageInput<'CardanoGetNativeScriptHash'>;

  constructor(message: CallMessage<CardanoNativeScriptHashParams>) {
    super(message);
    this.requiredPermissions = ['read'];
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('Cardano'), this.firmwareRange);
    this.info = 'Get Cardano native script hash';
    const { payload } = message;
    validateParams(payload, [
      { name: 'script', type: 'object', obligatory: true },
      { name: 'displayFormat', type: 'number', obligatory: true },
      { name: 'derivationType', type: 'number' },
    ]);
    this.params = {
      script: scriptToProto(payload.script),
      display_format: payload.displayFormat,
      derivation_type: payload.derivationType ?? PROTO.Enum_CardanoDerivationType.ICARUS_BRENIK,
    };
  }

  async run() {
    const commands = this.device.getCommands();
    const { message } = await commands.typedCall(
      'CardanoGetNativeScriptHash',
      'CardanoNativeScriptHash',
      this.params,
    );
    return { scriptHash: message.script_hash };
  }
}
