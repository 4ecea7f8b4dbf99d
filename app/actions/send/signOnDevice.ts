/*
 * Has the device sign a composed payment and gives back the serialized transaction, ready to
 * broadcast. The network type of the account decides which signer runs, and each one translates
 * the form values and the composed transaction into the call of its network. The answers for
 * Bitcoin and XRP are passed on as they come, while the Ethereum one is first joined with the
 * signed fields and serialized here. Nothing is dispatched on the way, so showing progress and
 * errors is left to the caller.
 */
import { type Response, ZCASH_SIGN_PARAMS } from '@orvel/connect';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { SendFormValues, TxToSign } from '../../state/wallet/SendState.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { amountToBaseUnits } from '../../utils/amount/formatAmount.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { getNextNonce } from '../../utils/send/getNextNonce.ts';
import {
  ETHEREUM_BASE_GAS_LIMIT,
  GWEI_DECIMALS,
  getEthereumCall,
  serializeEthereumTx,
  toHexQuantity,
} from '../../utils/transaction/ethereumFields.ts';
import { nameWallet } from '../device/walletCalls.ts';
import type { Thunk } from '../Thunk.ts';

/**
 * The type parameter narrows the account to one network, which lets a signer read fields that
 * differ between networks, such as misc.nonce or misc.sequence.
 */
interface Signing<Type extends Account['networkType'] = Account['networkType']> {
  values: SendFormValues;
  tx: TxToSign;
  account: Account & { networkType: Type };
  device: AppDevice;
}

type Signed = Thunk<Promise<Response<{ serializedTx: string }>>>;

/**
 * The tfFullyCanonicalSig flag of the XRP Ledger, 2147483648. Written as a literal because 1 << 31
 * is negative in JavaScript.
 */
const FULLY_CANONICAL_SIGNATURE = 0x80000000;

/** Receiver and amount are those that were composed and that the review shows. */
const getPayment = ({ transaction }: TxToSign) =>
  transaction.outputs[0] as { address: string; amount: string };

/**
 * Recent payments go along with their raw hex, under knownTxs. The lock time is a string in the
 * form: an empty one is left out, whereas "0" is truthy and is sent as 0.
 */
const signBitcoinTransaction =
  ({ values, tx, account, device }: Signing<'bitcoin'>): Signed =>
  (_dispatch, _getState, { connect }) =>
    connect.signTransaction({
      ...nameWallet(device),
      inputs: tx.transaction.inputs,
      outputs: tx.transaction.outputs,
      account: { addresses: account.addresses },
      knownTxs: account.recent?.map(({ tx: { txid, details }, hex }) => ({ ...details, txid, hex })),
      coin: account.symbol,
      ...(account.symbol === 'zec' && ZCASH_SIGN_PARAMS),
      ...(values.bitcoinLockTime && { locktime: Number(values.bitcoinLockTime) }),
    });

const signEthereumTransaction =
  ({ values, tx, account, device }: Signing<'ethereum'>): Signed =>
  async (_dispatch, getState, { connect }) => {
    const chainId = getNetwork(account.symbol)?.chainId;
    // Without it the payment would be valid on every chain.
    if (!chainId) return { success: false, payload: { error: 'The network has no chain id' } };
    // Read when signing starts, so that the nonce takes account of transactions that arrived while
    // the form was open.
    const known = getAccountTransactions(getState().wallet.transactions.transactions, account);
    const { address, amount } = getPayment(tx);
    // A replacement has to carry the nonce of its original, or the network would take it for a
    // second payment; any other gets the next one. The fee rate is in gwei here: 20 becomes
    // 20000000000 wei. An empty gas limit falls back to the base one.
    const transaction = {
      ...getEthereumCall(address, amount, tx.token, values.ethereumDataHex),
      chainId,
      nonce: toHexQuantity(
        values.rbfParams?.ethereumNonce ?? getNextNonce(account.misc.nonce, known, account.recent),
      ),
      gasLimit: toHexQuantity(tx.feeLimit || ETHEREUM_BASE_GAS_LIMIT),
      gasPrice: toHexQuantity(amountToBaseUnits(tx.feePerByte, GWEI_DECIMALS)),
    };
    const response = await connect.ethereumSignTransaction({
      ...nameWallet(device),
      path: account.path,
      transaction,
    });
    if (!response.success) return response;
    // The fields are the very object that the device signed. Changing any of them in between would
    // make the signature worthless.
    return {
      success: true,
      payload: { serializedTx: serializeEthereumTx({ ...transaction, ...response.payload }) },
    };
  };

/**
 * The fee rate field holds the fee of the whole transaction here and goes out unconverted. A
 * destination tag of "0" is a tag like others and is sent, since only an empty string is falsy.
 */
const signRippleTransaction =
  ({ values: { rippleDestinationTag: tag }, tx, account, device }: Signing<'ripple'>): Signed =>
  (_dispatch, _getState, { connect }) => {
    const { address: destination, amount } = getPayment(tx);
    return connect.rippleSignTransaction({
      ...nameWallet(device),
      path: account.path,
      transaction: {
        fee: tx.feePerByte,
        flags: FULLY_CANONICAL_SIGNATURE,
        sequence: account.misc.sequence,
        payment: { destination, amount, ...(tag && { destinationTag: Number(tag) }) },
      },
    });
  };

/**
 * The account is taken out of the rest so that the switch can narrow it, and is put back with its
 * narrowed type.
 */
export const signOnDevice = ({ account, ...signing }: Signing): Signed => {
  switch (account.networkType) {
    case 'bitcoin':
      return signBitcoinTransaction({ ...signing, account });
    case 'ethereum':
      return signEthereumTransaction({ ...signing, account });
    case 'ripple':
      return signRippleTransaction({ ...signing, account });
  }
};
