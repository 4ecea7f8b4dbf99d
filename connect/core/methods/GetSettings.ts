/*
 * Returns the settings that DataManager holds when run is called, with neither a device nor UI.
 */
import { type ConnectSettings, DataManager } from '../../data/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { AbstractMethod } from '../AbstractMethod.ts';

export class GetSettings extends AbstractMethod<object, ConnectSettings> {
  constructor(message: CallMessage<object>) {
    super(message);
    this.useDevice = false;
    this.useUi = false;
  }

  async run() {
    return DataManager.getSettings()!;
  }
}
