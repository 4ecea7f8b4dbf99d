/*
 * Makes seeded random payments on five simulated networks while their fee estimates move, and
 * checks what was signed against what was shown. A step may set new estimates and let the wallet
 * ask for them, then pays: funds come in, the payment is composed, signed with presses on the
 * device, and sent. Estimates are noted with their block height as they are set, which gives the
 * limit that a signed rate is held to. Mismatches gather in one list, which must be empty after
 * the accepted payments have been mined.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { CONTRACTS, RECEIVERS, TOKENS } from '@orvel/simulator';
import { Transaction as BitcoinTx } from '@scure/btc-signer';
import { Transaction as EthereumTx, getAddress } from 'ethers';
import { expect, onTestFinished, test } from 'vitest';
import { connect } from '../../../simulator/chain/client.ts';
import type { FinalTx } from '../../state/wallet/SendState.ts';
import { createPayer, fillForm, payTo } from '../../testing/createPayer.ts';
import { createRandom, readSeeds } from '../../testing/random.ts';
import { startWallet } from '../../testing/startWallet.ts';
import { Decimal } from '../../utils/amount/Decimal.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { getFormFeeInfo } from '../../utils/send/feeLevels.ts';
import { getTxid } from '../../utils/send/getTxid.ts';
import { updateFeeInfo } from '../account/updateFeeInfo.ts';

/** Runs a seed again, or more of them: SEEDS=1,2,3 STEPS=40 ./test randomFees */
const SEEDS = readSeeds('5');
const STEPS = Number(process.env.STEPS ?? 15);

/** Estimates are per 1000 bytes, or in wei; the least is what nodes pass on. */
const COINS = {
  btc: { least: 1_000, most: 300_000, receiver: RECEIVERS.btc, amount: '0.0012', gift: '5000000' },
  ltc: {
    least: 1_000,
    most: 500_000,
    receiver: 'LZEjckteAtWrugbsy9zU8VHEZ4iUiXo9Nm',
    amount: '0.02',
    gift: '90000000',
  },
  bch: {
    least: 1_000,
    most: 200_000,
    receiver: 'bitcoincash:qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6',
    amount: '0.01',
    gift: '7000000',
  },
  eth: {
    least: 30_000_000,
    most: 3e11,
    receiver: RECEIVERS.eth,
    amount: '0.002',
    gift: '9000000000000000000',
  },
  etc: {
    least: 10_000_000,
    most: 9e10,
    receiver: RECEIVERS.eth,
    amount: '0.02',
    gift: '9000000000000000000',
  },
} as const;
type Coin = keyof typeof COINS;
const NAMES = Object.keys(COINS) as Coin[];
const isEthereum = (coin: Coin) => coin === 'eth' || coin === 'etc';

test.for(SEEDS)(
  'random run %i over changing estimates: nobody pays more than the network asks, or for nothing',
  { timeout: 900_000 },
  async (seed) => {
    const { random, pick } = createRandom(seed);
    const w = await startWallet({ scene: 'usual', networks: NAMES, device: { auto: false } });
    onTestFinished(() => w.stop());
    const { chain, mine } = w.world;
    const payer = createPayer(w);
    const log: string[] = [];
    const faults: string[] = [];

    /** The highest estimate, and the block from which on it was told. */
    const told: Record<Coin, { from: number; high: number }[]> = {
      btc: [],
      ltc: [],
      bch: [],
      eth: [],
      etc: [],
    };
    /** What the wallet may know of: the estimates at the time when it has asked, and since. */
    const findHighest = (coin: Coin) => {
      const { blockHeight } = w.getState().wallet.fees[coin]!;
      // The comparison is strict because an estimate set at the wallet's own height may have come
      // after its question, so the one before it counts too. With entries from 100, 110 and 120
      // and a wallet that asked at 110, the search stops at 100 and all three count. It relies on
      // the entries standing in order of height.
      const old = told[coin].findLast(({ from }) => from < blockHeight)?.from ?? 0;
      return Math.max(...told[coin].filter(({ from }) => from >= old).map(({ high }) => high));
    };
    const estimate = async (coin: Coin, trouble?: object) => {
      const { least, most } = COINS[coin];
      // As many low ones as high ones; sometimes the network is at its cheapest for every target.
      const range = random(3) ? (most * 5) / least : 2;
      // Spreads the figures evenly over the orders of magnitude. For btc the start is 1000 / 5 =
      // 200 and the wide range is 1500, so a draw of 0 gives 200, one of 500 about 7746, and the
      // top comes near 300000. The narrow range of 2 stays between 200 and 400, below the least.
      const figure = () => Math.round((least / 5) * range ** (random(1000) / 1000));
      const [high, normal, low] = [figure(), figure(), figure()].sort((a, b) => b - a).map(String);
      await chain.control(coin, 'fee', isEthereum(coin) ? high : { 1: high, 5: normal, 30: low });
      if (trouble) await chain.control(coin, 'fault', { method: 'estimateFee', ...trouble });
      log.push(`${coin} costs ${[high, normal, low]}${trouble ? `, but ${JSON.stringify(trouble)}` : ''}`);
      told[coin].push({ from: (await chain.state(coin)).height, high: Number(high) });
    };
    /** Lets the wallet ask again, as it does every ten blocks. */
    const update = async (coin: Coin, trouble?: object) => {
      await estimate(coin, trouble);
      const { height } = await mine(coin, 10);
      await w.until(({ wallet }) => wallet.blockchain[coin]!.blockHeight === height);
      await w.dispatch(updateFeeInfo(coin));
      // Trouble belongs to this one question. Left in place, it could also hit the estimates that
      // composing a payment asks for.
      await chain.control(coin, 'heal');
    };

    // Gives findHighest an entry for each coin before the first payment: Math.max over an empty
    // list would be -Infinity.
    for (const coin of NAMES) await estimate(coin);
    const press = async (isOver: () => boolean, screens: string[]) => {
      while (!isOver()) {
        const { waits, screen } = await w.host.device.state();
        if (waits) {
          screens.push(...screen);
          await w.host.device.control('press');
        } else await new Promise((resolve) => setTimeout(resolve, 20));
      }
    };
    await w.discover();
    for (const coin of NAMES) await update(coin);

    const receive = async (coin: Coin) => {
      const { addresses, descriptor } = payer.current();
      const address = addresses?.unused[0]?.address ?? descriptor;
      await chain.control(coin, 'pay', { address, amount: COINS[coin].gift });
      await mine(coin);
      await payer.refresh();
    };

    const ask = async (coin: Coin, method: string, params: object) => {
      const client = await connect(`${chain.url}/${coin}.0/websocket`);
      return client.ask(method, params).finally(client.close);
    };
    await chain.control('eth', 'pay', { address: RECEIVERS.eth, amount: COINS.eth.gift });
    /** Who has none left takes more gas to pay than was estimated. */
    const spendReceivedTokens = async () => {
      const { tokens = [] } = await ask('eth', 'getAccountInfo', { descriptor: RECEIVERS.eth });
      const amount = tokens.find(({ symbol }: { symbol: string }) => symbol === 'USDT')?.balance ?? '0';
      const time = Math.floor(Date.now() / 1000);
      if (amount !== '0')
        await chain.control('eth', 'past', [{ from: RECEIVERS.eth, amount, token: 'USDT', time }]);
    };

    const sent: { coin: Coin; txid: string }[] = [];
    const pay = async () => {
      const coin = pick(NAMES);
      const { receiver, amount } = COINS[coin];
      await payer.open(coin);
      await receive(coin);
      // Taken before composing, so that an estimate set between composing and signing doesn't
      // raise the limit for a fee chosen earlier.
      const known = findHighest(coin);
      const { levels: offered } = getFormFeeInfo(getNetwork(coin)!, w.getState().wallet.fees[coin]!);
      const level = pick(offered.filter(({ label }) => label !== 'custom'));
      const selectedFee = random(4) ? level.label : 'custom';
      // Twice the offered fee lies above the factor of 1.5 allowed at the end, which is why custom
      // payments are left out of that check.
      const typed = new Decimal(level.feePerUnit).times(2).toFixed();
      const kind = isEthereum(coin)
        ? pick(['coin', 'token', 'token', 'data', 'all'] as const)
        : pick(['coin', 'all']);
      const token = kind === 'token' && coin === 'eth' ? TOKENS.USDT.contract : undefined;
      // A contract takes more gas than a plain payment.
      const payee = isEthereum(coin) && !token && random(2) ? getAddress(CONTRACTS.pool) : receiver;
      const values = fillForm([payTo(payee, kind === 'all' ? '' : token ? '1.5' : amount, token)], {
        selectedFee,
        ...(selectedFee === 'custom' && { feePerUnit: typed, feeLimit: isEthereum(coin) ? '90000' : '' }),
        ...(kind === 'all' && { setMaxOutputId: 0 }),
        ...(kind === 'data' && { ethereumDataHex: '0xdeadbeef00' }),
      });
      log.push(`pays ${kind} of ${coin} at ${selectedFee}: ${JSON.stringify(offered)}`);
      if (isEthereum(coin) && !random(3))
        await chain.control(coin, 'fault', {
          method: 'estimateFee',
          fault: pick(['error', 'close']),
          times: 1 + random(3),
        });
      const levels = await payer.compose(values);
      const tx = levels?.[selectedFee];
      await chain.control(coin, 'heal');
      // A payment that can't be composed is no fault, it is just logged. The list of names also
      // filters nested objects, so of a toast's entry only type and error are printed.
      if (tx?.type !== 'final')
        return void log.push(`  ${JSON.stringify(tx ?? w.toasts.at(-1), ['type', 'error', 'entry'])}`);
      if (!random(3)) await estimate(coin);

      const screens: string[] = [];
      let isReviewed = false;
      // Not awaited yet: signing needs the presses of this loop, and the loop ends when signing is
      // over. The flag is set in a finally, so a failed signing ends it too.
      const pressing = press(() => isReviewed, screens);
      const signed = await payer.sign(values, tx as FinalTx).finally(() => {
        isReviewed = true;
      });
      await pressing;
      if (!signed) return void log.push(`  isn't signed: ${JSON.stringify(w.toasts.at(-1)?.entry)}`);
      signed.decision.resolve(true);
      const txid = getTxid(signed.hex, payer.current());
      const response = await signed.done;
      if (!response?.success) {
        faults.push(`${coin} is refused after the signature: ${JSON.stringify(response)}`);
        log.push(`  is refused`);
        return;
      }
      sent.push({ coin, txid });
      if (token) await spendReceivedTokens();

      const { fee, feePerByte } = signed.reviewed;
      let rate: number;
      let signedFee: string;
      if (isEthereum(coin)) {
        // The fee is the price times the gas limit, the most that can be taken, not what the gas
        // used will cost.
        const { gasPrice, gasLimit } = EthereumTx.from(signed.hex);
        rate = Number(gasPrice);
        signedFee = String(gasPrice! * gasLimit);
      } else {
        // These transactions don't carry their fee, so the server names it. A fee of 282 over 141
        // virtual bytes makes a rate of 2000 per 1000.
        signedFee = (await ask(coin, 'getTransaction', { txid })).fees;
        const { vsize } = BitcoinTx.fromRaw(hexToBytes(signed.hex), { allowUnknownOutputs: true });
        rate = (Number(signedFee) / vsize) * 1000;
      }
      const decimals = isEthereum(coin) ? 18 : 8;
      const shown = new Decimal(signedFee).shiftedBy(-decimals).toFixed();
      const text = `${coin} at ${selectedFee}: ${fee} at ${feePerByte} reviewed, ${signedFee} at ${rate} signed, ${known} asked`;
      log.push(`  ${text}`);
      if (fee !== signedFee) faults.push(`The review differs: ${text}`);
      // A fee of 21000000000000 wei is looked for as 0.000021. The first letter of the word is
      // left out, so a small or a capital one fits, and the space behind stops 0.000021 from
      // matching 0.0000215.
      if (!screens.some((line) => line.includes(`ee ${shown} `))) faults.push(`${screens} differs: ${text}`);
      const reviewedRate = Number(feePerByte) * (isEthereum(coin) ? 1e9 : 1000);
      // Allows a difference of 5 percent: a signed rate of 2080 against 2000 reviewed passes, 2120
      // doesn't.
      if (Math.abs(rate / reviewedRate - 1) > 0.05) faults.push(`The rate differs: ${text}`);
      // With 400 asked for btc the limit is 1500, not 600, because the least of 1000 counts when
      // the estimates lie below it.
      if (selectedFee !== 'custom' && rate > 1.5 * Math.max(known, COINS[coin].least))
        faults.push(`Too much: ${text}`);
    };

    for (let step = 0; step < STEPS; step++) {
      const trouble = pick([
        undefined,
        undefined,
        { fault: 'error' },
        { fault: 'alter', field: 'data', value: [] },
        { fault: 'alter', field: 'data.0.feePerUnit', value: pick(['0', '-1', undefined]) },
      ]);
      if (random(2)) await update(pick(NAMES), trouble);
      await pay();
    }

    for (const coin of NAMES) {
      await chain.control(coin, 'fee', '1');
      await mine(coin);
    }
    for (const { coin, txid } of sent) {
      const { blockHeight, ethereumSpecific } = await ask(coin, 'getTransaction', { txid });
      // Negated so that a missing height counts as a failure as well. A mined contract call may
      // still have status 0, which means that it was reverted.
      if (!(blockHeight > 0) || ethereumSpecific?.status === 0)
        faults.push(`${coin} ${txid} has failed: ${JSON.stringify(ethereumSpecific)}`);
    }
    expect(faults, log.join('\n')).toEqual([]);
  },
);
