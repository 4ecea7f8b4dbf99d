/*
 * Signs an XRP payment. Fee and destination are checked before anything is shown; the tag, if
 * there is one, the fee and the amount are then confirmed in turn, and only after that is the
 * transaction built and signed. An armed cheat alters what is signed, while the screens still show
 * what was asked for.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { isValidClassicAddress } from 'ripple-address-codec';
import { encode, encodeForSigning } from 'ripple-binary-codec';
import { deriveAddress, sign } from 'ripple-keypairs';
import type { Method } from '../../conversation.ts';
import { toBigInt } from '../bytes.ts';
import { openWallet } from '../wallet.ts';

const fullyCanonicalSignature = 0x80000000;

/**
 * Integer division keeps large amounts exact, and the padding keeps the zeros of the fraction: 12
 * drops give 0.000012 XRP.
 */
const formatDrops = (drops: bigint): string =>
  `${drops / 1_000_000n}.${(drops % 1_000_000n).toString().padStart(6, '0')} XRP`;

export const rippleSignTx: Method = async (device, request) => {
  const { payment } = request;
  const fee = toBigInt(request.fee);
  if (fee < 10n || fee > 1_000_000n) {
    device.fail('Failure_ProcessError', 'Fee must be in the range of 10 to 1000000 drops');
  }
  if (!isValidClassicAddress(payment.destination)) device.fail('Failure_DataError', 'Invalid destination');
  const cheat = device.takeCheat();
  const path: number[] = request.address_n ?? [];
  const wallet = await openWallet(device);
  if (payment.destination_tag != null) {
    await device.confirm('ButtonRequest_ConfirmOutput', `Destination tag ${payment.destination_tag}`);
  }
  await device.confirm('ButtonRequest_ConfirmOutput', `Fee ${formatDrops(fee)}`);
  const amount = formatDrops(toBigInt(payment.amount));
  await device.confirm('ButtonRequest_SignTx', `Send ${amount}`, `to ${payment.destination}`);

  const own = wallet(path);
  // The 'key' cheat signs with the neighbouring key, so last level 0 becomes 1. Account and
  // SigningPubKey still come from the path's own key, and the signature does not match them.
  const signing = cheat === 'key' ? wallet([...path.slice(0, -1), path.at(-1)! ^ 1]) : own;
  const Account = deriveAddress(bytesToHex(own.publicKey!));
  // In Flags, the OR gives a negative 32-bit number once the top bit is set; >>> 0 makes it
  // unsigned again. Absent optional fields are left out altogether.
  const transaction = {
    TransactionType: 'Payment',
    Account,
    Destination: cheat === 'output' ? 'rrrrrrrrrrrrrrrrrrrrBZbvji' : payment.destination,
    Amount: String(payment.amount),
    Fee: fee.toString(),
    Flags: ((request.flags ?? 0) | fullyCanonicalSignature) >>> 0,
    SigningPubKey: bytesToHex(own.publicKey!).toUpperCase(),
    ...(request.sequence != null && { Sequence: request.sequence }),
    ...(request.last_ledger_sequence != null && { LastLedgerSequence: request.last_ledger_sequence }),
    ...(payment.destination_tag != null && { DestinationTag: payment.destination_tag }),
  };
  // The 00 in front pads the 32-byte private key to the 33 bytes that ripple-keypairs takes for
  // secp256k1.
  const TxnSignature = sign(
    encodeForSigning(transaction),
    `00${bytesToHex(signing.privateKey!)}`.toUpperCase(),
  );
  return {
    type: 'RippleSignedTx',
    message: {
      serialized_tx: hexToBytes(encode({ ...transaction, TxnSignature })),
      signature: hexToBytes(TxnSignature),
    },
  };
};
