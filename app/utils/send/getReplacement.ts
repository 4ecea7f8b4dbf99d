/*
 * Rewrites a stored transaction after a fee bump, so that it describes the new one and can be
 * bumped again. For bitcoin-like coins, `getBitcoinFields` rebuilds details, targets and amount
 * from the composed inputs and outputs; for Ethereum the gas fields and the fee rate change.
 * `getReplacement` then settles total and bump parameters by whether the account sent, received or
 * paid itself. The stored amounts are in coin units, while `tx` and the raw details are in base
 * units.
 */
import type { AccountTransaction } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import type { TxToSign } from '../../state/wallet/SendState.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { Decimal } from '../amount/Decimal.ts';
import { formatNetworkAmount } from '../amount/formatNetworkAmount.ts';
import { formatTxDetails } from '../transaction/formatTxDetails.ts';
import { getRbfParams } from '../transaction/getRbfParams.ts';
import { hexToText, writeOpReturnScript } from '../transaction/outputData.ts';
import { findOwnAddress } from './getPendingAccount.ts';

type Details = AccountTransaction['details'];

/**
 * The leading 0 gives an empty list a total of 0, and a missing value counts as 0 too.
 */
const sum = (values: (string | undefined)[]) => Decimal.sum(0, ...values.map((value) => value ?? 0));

/** Inputs and outputs as the backend will report them. */
const getDetails = (account: Account, { transaction, bytes }: TxToSign): Details => {
  const vin = transaction.inputs.map((input, n) => ({
    n,
    txid: input.prev_hash,
    vout: input.prev_index,
    sequence: input.sequence,
    value: input.amount,
    addresses: [findOwnAddress(account, input)?.address ?? ''],
    isAddress: true,
  }));
  const vout = transaction.outputs.map((output, n) => {
    const { op_return_data: data, amount: value } = output;
    return data === undefined
      ? {
          n,
          value,
          addresses: [output.address ?? findOwnAddress(account, output)?.address ?? ''],
          isAddress: true,
        }
      : {
          n,
          value,
          addresses: [`OP_RETURN (${hexToText(data)})`],
          isAddress: false,
          hex: writeOpReturnScript(data),
        };
  });
  const total = (entries: Details['vin']) => sum(entries.map(({ value }) => value)).toFixed();
  return { vin, vout, size: bytes, totalInput: total(vin), totalOutput: total(vout) };
};

/** What changes with the inputs and outputs of a bitcoin-like replacement. */
const getBitcoinFields = (old: WalletTransaction, account: Account, tx: TxToSign, txid: string) => {
  const raw = getDetails(account, tx);
  const details = formatTxDetails({ details: raw }, account.symbol);
  // Each match is taken out of this copy, so two targets with the same address get different
  // outputs. A target whose output is gone is dropped.
  const open = [...details.vout];
  const targets = old.targets.flatMap((target) => {
    const index = open.findIndex(({ addresses, isAddress }) =>
      target.isAddress ? addresses?.[0] === target.addresses?.[0] : !isAddress,
    );
    const [output] = index < 0 ? [] : open.splice(index, 1);
    return output ? [{ ...target, n: output.n!, amount: output.value }] : [];
  });
  const moved = (list: typeof old.targets) =>
    sum(
      list
        .filter(({ isAccountTarget }) => old.type === 'recv' || !isAccountTarget)
        .map(({ amount }) => amount),
    );
  // The old amount shifts by what the targets changed: 0.5 with its target cut from 0.5 to 0.4
  // gives 0.4 - 0.5 + 0.5 = 0.4. Targets of the account itself are left out unless the row is a
  // received one.
  const amount = moved(targets).minus(moved(old.targets)).plus(old.amount).toFixed();
  // Takes the raw details and `tx.fee`, both in base units, not the formatted values that the row
  // itself stores.
  const rbfParams = getRbfParams(
    { ...old, type: 'sent', txid, rbf: true, fee: tx.fee, details: raw },
    account,
  );
  return { details, targets, amount, rbfParams };
};

/** A stored transaction as it is after its fee bump, ready for another one. */
export const getReplacement = (
  old: WalletTransaction,
  account: Account,
  tx: TxToSign,
  txid: string,
): WalletTransaction => {
  const fee = formatNetworkAmount(tx.fee, account.symbol);
  const next = {
    ...old,
    ...(account.networkType === 'bitcoin' && getBitcoinFields(old, account, tx, txid)),
    ...(old.ethereumSpecific && {
      ethereumSpecific: { ...old.ethereumSpecific, gasPrice: tx.feePerByte, gasLimit: Number(tx.feeLimit) },
      rbfParams: old.rbfParams && { ...old.rbfParams, feeRate: tx.feePerByte },
    }),
    txid,
    fee,
    rbf: !!tx.rbf,
  };
  // The fee is the sender's, so a receiver's total is just the amount, and there is nothing for it
  // to bump.
  if (old.type === 'recv') return { ...next, totalSpent: next.amount, rbfParams: undefined };
  const isSelf = old.type === 'self';
  // A payment to oneself costs only the fee. Otherwise an amount of 0.4 with a fee of 0.01 makes a
  // total of 0.41. The parameters carry the new `txid`, since the next bump has to replace this
  // transaction, and they are dropped when it was sent as final.
  return {
    ...next,
    amount: isSelf ? fee : next.amount,
    totalSpent: isSelf ? fee : sum([next.amount, fee]).toFixed(),
    rbfParams: tx.rbf && next.rbfParams ? { ...next.rbfParams, txid } : undefined,
  };
};
