import type { Method } from '../../conversation.ts';
import { openEd25519 } from '../ed25519.ts';
import { pathText } from '../wallet.ts';
import { buildAddress, encodeCardano } from './address.ts';

export const cardanoGetAddress: Method = async (device, request) => {
  const { address_parameters: parameters, network_id, protocol_magic } = request;
  const bytes = buildAddress(device, await openEd25519(device), parameters, network_id, protocol_magic);
  const address = encodeCardano(bytes);
  if (request.show_display) {
    await device.confirm(
      'ButtonRequest_Address',
      'Cardano address',
      address,
      pathText(parameters.address_n ?? []),
    );
  }
  return { type: 'CardanoAddress', message: { address } };
};
