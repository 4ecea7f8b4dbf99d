/*
 * Plays random payments, trades, fee bumps and restarts of the wallet against simulated servers
 * that lag, refuse or lose answers, and then compares what the user was told with what the chain
 * holds. An intent gathers the transactions signed for it and the last message about it, which
 * comes from answers, from toasts or from what a restarted wallet still shows. After the last step
 * the servers are healed and the clock is moved on in stages. An intent told as sent or open must
 * then have arrived exactly once, the others not at all, and the wallet's balances must match the
 * chain's.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { RECEIVERS, TOKENS } from '@orvel/simulator';
import { Transaction as BitcoinTx } from '@scure/btc-signer';
import { Transaction as EthereumTx } from 'ethers';
import { decode } from 'ripple-binary-codec';
import { expect, onTestFinished, test, vi } from 'vitest';
import { connect } from '../../../simulator/chain/client.ts';
import type { TradeData } from '../../state/wallet/partnerRecords.ts';
import type { FinalTx, SendFormValues } from '../../state/wallet/SendState.ts';
import { createPayer, fillForm, payTo } from '../../testing/createPayer.ts';
import { createRandom, readSeeds } from '../../testing/random.ts';
import { reopenWallet, startWallet } from '../../testing/startWallet.ts';
import { useDatabases } from '../../testing/useDatabases.ts';
import { getTxid } from '../../utils/send/getTxid.ts';
import { getAccountMark } from '../../utils/trade/getAccountMark.ts';
import { selectIsPaid } from '../../utils/trade/tradeSelectors.ts';
import { collectChainedTxs } from '../../utils/transaction/collectChainedTxs.ts';
import { isTxPending } from '../../utils/transaction/txStatus.ts';
import { toggleRememberDevice } from '../device/deviceActions.ts';
import { confirmTrade } from '../trade/exchangeActions.ts';
import { payTrade } from '../trade/payTrade.ts';
import { fetchQuotes, saveQuoteRequest } from '../trade/quoteActions.ts';
import { saveComposedTransactionInfo } from '../trade/tradeActions.ts';
import { cancelSignTx } from './cancelSignTx.ts';
import { getDraft, pushRawTransaction, removeDraft, saveDraft } from './sendFormActions.ts';

/** Runs a seed again, or more of them: SEEDS=1,2,3 STEPS=40 ./test randomPayments */
const SEEDS = readSeeds('6');
const STEPS = Number(process.env.STEPS ?? 20);

const COINS = ['btc', 'eth', 'xrp'] as const;
type Coin = (typeof COINS)[number];
/**
 * The method that a fault has to name to hit the sending of a transaction and leave other
 * questions alone.
 */
const PUSH = { btc: 'sendTransaction', eth: 'sendTransaction', xrp: 'submit' };
const MINUTE = 60_000;

/** Something that the user wants to pay once, and all the transactions that were signed for it. */
interface Intent {
  /**
   * The coin and a running number, such as "btc 4". The last check reads the coin back from the
   * part before the space, so the form matters.
   */
  name: string;
  coin: Coin;
  amount: string;
  receiver: string;
  token?: string;
  trade?: TradeData;
  /**
   * Paying again or bumping adds to the same list. That is how a double payment shows: two of
   * these arrive.
   */
  txids: string[];
  /** What the user has read last. "open" stands for a doubt. */
  told: 'nothing' | 'sent' | 'open' | 'failed';
}

type Signed<Result> = { hex: string; decision: { resolve(agrees: boolean): void }; done: Promise<Result> };

/** What decides which other payments it can't stand beside. */
const describe = (coin: Coin, hex: string): string => {
  // Two transactions of one account with the same nonce or sequence, or two that spend the same
  // input, exclude each other. The log shows this so that a missing payment can be traced to the
  // one that took its place.
  if (coin === 'eth') return ` with nonce ${EthereumTx.from(hex).nonce}`;
  if (coin === 'xrp') return ` with sequence ${decode(hex).Sequence}`;
  const tx = BitcoinTx.fromRaw(hexToBytes(hex), { allowUnknownOutputs: true, disableScriptCheck: true });
  const inputs = Array.from({ length: tx.inputsLength }, (_, i) => tx.getInput(i));
  return ` from ${inputs.map(({ txid, index }) => `${bytesToHex(txid!).slice(0, 8)}:${index}`)}`;
};

/** A server that nobody has spoilt. */
const ask = async (url: string, coin: Coin, name: string, params: object) => {
  // Faults and slow answers are set on the plain coin name and on ".2". The ".0" used here has to
  // stay out of them, or the final comparison would itself be unreliable.
  const isLedger = coin === 'xrp';
  const client = await connect(
    `${url}/${coin}.0${isLedger ? '' : '/websocket'}`,
    isLedger ? 'command' : 'method',
  );
  return client.ask(name, params).finally(client.close);
};

const findFate = async (url: string, coin: Coin, txid: string) => {
  if (coin === 'xrp') {
    const { result } = await ask(url, coin, 'tx', { transaction: txid });
    return result?.validated ? 'arrived' : 'missing';
  }
  // A transaction without a height, or with a negative one, is not in a block and counts as
  // missing. One that is in a block with status 0 has failed, which is a fault whatever the user
  // was told.
  const { blockHeight = -1, ethereumSpecific } = await ask(url, coin, 'getTransaction', { txid });
  if (blockHeight < 0) return 'missing';
  return ethereumSpecific?.status === 0 ? 'failed' : 'arrived';
};

const readBalance = async (url: string, coin: Coin, descriptor: string): Promise<string> => {
  if (coin !== 'xrp') return (await ask(url, coin, 'getAccountInfo', { descriptor })).balance;
  const { result } = await ask(url, coin, 'account_info', { account: descriptor });
  // A fixed 10000000 is taken off because the result is compared with the wallet's available
  // balance: 25000000 on the ledger gives 15000000. BigInt keeps large balances exact.
  return String(BigInt(result.account_data.Balance) - 10_000_000n);
};

test.for(SEEDS)(
  'random run %i over unreliable servers: what was sent arrives once, or its user knows that it has not',
  { timeout: 900_000 },
  async (seed) => {
    const { random, pick } = createRandom(seed);
    useDatabases();
    // Kept before the spy takes its place: the mock calls it, and calling Date.now there would
    // call itself without end. As elapsed only grows, the test never turns the wallet's clock
    // back.
    const start = Date.now;
    let elapsed = 0;
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => start() + elapsed);
    let w = await startWallet({ scene: 'usual', networks: [...COINS], database: `run ${seed}` });
    // Reads w when the test ends, so it stops the wallet that the last reopen has left, not the
    // first one.
    onTestFinished(async () => {
      clock.mockRestore();
      await w.stop();
    });
    const { chain, backends } = w.world;
    for (const coin of COINS) {
      const type = coin === 'xrp' ? 'ripple' : 'tallymoor';
      const url = [backends[coin]!, `${backends[coin]}.2`];
      await w.host.connect.blockchainSetCustomBackend({ coin, veskar: { type, url } });
    }
    await w.discover();
    w.dispatch(toggleRememberDevice(w.getState().orvel.device!));
    let payer = createPayer(w);
    await chain.control('btc', 'mine', 1);

    const log: string[] = [];
    const intents: Intent[] = [];
    const findIntent = (txid: string) => intents.find(({ txids }) => txids.includes(txid));

    /** What the user reads. */
    let read = 0;
    const readToasts = () => {
      // Goes from the oldest unread toast to the newest, so a later message about a payment
      // overrides an earlier one. Toasts that belong to no intent are just logged.
      for (const { entry } of w.toasts.slice(read)) {
        const { type, txid = '', error = '' } = entry as { type: string; txid?: string; error?: unknown };
        log.push(`  reads ${type} ${txid.slice(0, 8)} ${error && JSON.stringify(error)}`);
        const intent = findIntent(txid);
        if (!intent) continue;
        if (type === 'tx-sent' || type === 'raw-tx-sent') intent.told = 'sent';
        else if (type === 'tx-push-unknown' || type === 'tx-push-kept') intent.told = 'open';
        else if (type === 'tx-lost') intent.told = 'failed';
      }
      read = w.toasts.length;
      // A loss that was told too early is taken back.
      for (const id of w.dismissed.splice(0)) {
        // Looks through all toasts, not only the unread ones, since the message that goes may have
        // been read many steps ago. The splice empties the list, so a dismissal is handled once.
        const entry = w.toasts.find((toast) => toast.entry.id === id)?.entry;
        const intent = entry?.type === 'tx-lost' && findIntent(entry.txid);
        if (!intent) continue;
        log.push(`  sees tx-lost go ${entry.txid.slice(0, 8)}`);
        intent.told = 'sent';
      }
    };

    const troublePush = async (coin: Coin) => {
      const method = PUSH[coin];
      const fault = pick([undefined, undefined, 'close', 'lost', 'delay', 'refuse'] as const);
      if (!fault) return;
      log.push(`  trouble: ${fault}`);
      // pushTransaction sends up to three times when no clear answer comes, so the number of
      // faults decides whether a later attempt can still get through.
      await chain.control(coin, 'fault', { fault, method, ms: 500, times: 1 + random(3) });
    };

    const reopen = async () => {
      // The new wallet starts with a toast list of its own, so what the old one has said must be
      // read before it goes, and the index starts at 0 again. The payer is made anew because it
      // was bound to the old wallet.
      readToasts();
      log.push('reopens');
      w = await reopenWallet(w);
      payer = createPayer(w);
      read = 0;
      await w.until(({ orvel, wallet }) => orvel.device?.connected && wallet.accounts.length >= 3);
    };

    /** Lets ledgers close as long as something waits for them. */
    const whileLedgersClose = async <Result>(coin: Coin, work: Promise<Result>): Promise<Result> => {
      let isOver = false;
      const result = work.finally(() => {
        isOver = true;
      });
      // Drawn once for the whole wait. With "mine" ledgers keep closing, with "pass" the payment
      // stays pending while time runs out, and with "drop" it is taken out of the pending ones
      // first.
      const fate = random(5) ? 'mine' : pick(['pass', 'drop']);
      while (!isOver && coin === 'xrp') {
        await new Promise((resolve) => setTimeout(resolve, 300));
        const { pending } = await chain.state('xrp');
        if (fate === 'mine') await chain.control('xrp', 'mine', 1);
        else if (pending.length) {
          if (fate === 'drop') await chain.control('xrp', 'drop', pending.at(-1));
          // Just over the 40 seconds that pushTransaction waits for a validated ledger, so one
          // jump ends its wait without the test having to sit through it.
          elapsed += 41_000;
        }
      }
      return result;
    };

    /** Sends what is signed; sometimes the program ends meanwhile. Gives the answer, if one came. */
    const send = async <Result>(intent: Intent, signed: Signed<Result>) => {
      const txid = getTxid(signed.hex, payer.current());
      log.push(`  signs ${txid.slice(0, 8)} for ${intent.name}${describe(intent.coin, signed.hex)}`);
      // Noted before anything is sent, so that a restart can't lose it. Signing the same payment
      // again may give the same bytes; listed twice, one arrival would count as two.
      if (!intent.txids.includes(txid)) intent.txids.push(txid);
      await troublePush(intent.coin);
      const before = w.calls.length;
      signed.decision.resolve(true);
      if (random(6) > 0) return { result: await whileLedgersClose(intent.coin, signed.done) };
      if (random(2)) {
        const isAsked = () => w.calls.slice(before).some(({ method }) => method === 'pushTransaction');
        // Lets the program end once the sending has begun; without this wait it may end before.
        // The second condition is needed because the signed transaction may go away without a
        // push, and the wait would then not end. Calls before this payment are cut off by the
        // index.
        await w.until(({ wallet }) => isAsked() || !wallet.send.signedTx);
      }
      await reopen();
      await payer.open(intent.coin);
      return undefined;
    };

    const sendForm = async (intent: Intent, values: SendFormValues, tx: FinalTx) => {
      const { key } = payer.current();
      const signed = await payer.sign(values, tx);
      if (!signed) return;
      // Nothing comes back when the program ended meanwhile. The draft then speaks for the user:
      // if it is still there, the payment counts as failed and payAgain may pick it; if it is
      // gone, the payment is in doubt.
      const sent = await send(intent, signed);
      // Whoever finds the form as it was pays again. A bump can be made again in any case.
      if (!sent) intent.told = values.rbfParams || !w.dispatch(getDraft(key)) ? 'open' : 'failed';
      else if (sent.result?.success) {
        // A success also covers a doubt, as pushTransaction answers so for an open payment too.
        // Its toast is read at the end of this method and turns "sent" into "open".
        intent.told = 'sent';
        w.dispatch(removeDraft(key));
      } else if (!values.rbfParams) intent.told = 'failed';
      // A failed bump has left told as it was, because the transaction it was meant to replace can
      // still arrive.
      readToasts();
    };

    const compose = async (intent: Intent, more?: Partial<SendFormValues>) => {
      const { amount, receiver, token } = intent;
      const values = fillForm([payTo(receiver, amount, token)], more);
      const levels = await payer.compose(values);
      const tx = levels?.[values.selectedFee ?? 'normal'];
      if (tx?.type !== 'final') log.push(`  can't be composed: ${JSON.stringify(tx)?.slice(0, 120)}`);
      return tx?.type === 'final' ? { values, tx } : undefined;
    };

    const pay = async (intent: Intent) => {
      log.push(`pays ${intent.name}`);
      await payer.open(intent.coin);
      const composed = await compose(intent);
      // The intent keeps what it was told before, "nothing" or "failed", and both mean that none
      // of its transactions may arrive.
      if (!composed) return;
      w.dispatch(saveDraft(payer.current().key, composed.values));
      await sendForm(intent, composed.values, composed.tx);
    };

    const agreeTrade = async (intent: Intent): Promise<TradeData | undefined> => {
      const account = payer.current();
      const request = {
        send: intent.coin.toUpperCase(),
        receive: 'XMR',
        sendStringAmount: intent.amount,
        dex: 'enable',
      } as const;
      w.dispatch(saveQuoteRequest(request));
      w.dispatch(
        saveComposedTransactionInfo({
          owner: getAccountMark(account),
          selectedFee: 'normal',
          composed: { fee: '', feePerByte: '' },
        }),
      );
      const quotes = await w.dispatch(fetchQuotes('exchange', account, request));
      const quote = quotes?.flat().find(({ exchange }) => exchange === 'driftline');
      return quote && w.dispatch(confirmTrade(account, { ...quote, receiveAddress: account.descriptor }));
    };

    const payTradeOf = async (intent: Intent) => {
      log.push(`pays the trade ${intent.name}`);
      await payer.open(intent.coin);
      // Paying again keeps the trade that was agreed first, so a second payment counts for the
      // same trade and not for a new one.
      intent.trade ??= await agreeTrade(intent);
      const { trade } = intent;
      if (!trade) return void log.push('  no offer');
      const paid = w.dispatch(payTrade({ type: 'exchange', trade, account: payer.current() }));
      const signed = await payer.review(paid);
      if (!signed) return;
      await send(intent, signed);
      // Asks the wallet's own record instead of the answer, so it also works after a restart, when
      // send gives nothing and w is already the new wallet.
      intent.told = selectIsPaid(w.getState(), 'exchange', trade) ? 'sent' : 'failed';
      readToasts();
    };

    // The default calls amounts, which is defined further down. That works because it is evaluated
    // when an act runs, not here.
    const addIntent = (
      coin: Coin,
      amount = amounts[coin](),
      token?: string,
      receiver: string = RECEIVERS[coin],
    ): Intent => {
      const name = `${coin} ${intents.length}`;
      const intent: Intent = { name, coin, amount, receiver, token, txids: [], told: 'nothing' };
      intents.push(intent);
      return intent;
    };
    // Each amount is there once, so that no two payments are the same transaction.
    const amounts = {
      btc: () => `0.00${10 + random(80)}${intents.length}`,
      eth: () => `0.0${1 + random(9)}${intents.length}`,
      xrp: () => `${11 + random(30)}.${intents.length}`,
    };

    const ACTS = {
      pay: () => pay(addIntent(pick(COINS))),
      payToken: () => {
        const { contract } = pick([TOKENS.USDT, TOKENS.DAI]);
        return pay(addIntent('eth', `${100 + random(400)}.0${intents.length}`, contract));
      },
      payOwn: () => {
        const coin = pick(['btc', 'eth'] as const);
        const { addresses, descriptor } = coin === 'btc' ? w.account(coin, 0, 'legacy') : w.account(coin, 1);
        // The receiver is another account of the same wallet, so both sides of the payment count
        // when balances are compared at the end. The undefined amount makes addIntent draw one.
        return pay(addIntent(coin, undefined, undefined, addresses?.unused[0]?.address ?? descriptor));
      },
      payAgain: async () => {
        // Only a payment told as failed is made again. If its first transaction arrives after all,
        // the intent has two arrivals and the run fails, which is how a failure told too early is
        // found.
        const failed = intents.filter(({ told }) => told === 'failed');
        const intent = failed.length ? pick(failed) : undefined;
        if (intent) await (intent.trade ? payTradeOf(intent) : pay(intent));
      },
      trade: () => payTradeOf(addIntent(pick(COINS))),
      sendRaw: async () => {
        const intent = addIntent(pick(COINS));
        const { coin } = intent;
        log.push(`signs ${intent.name} to send it raw`);
        await payer.open(coin);
        const composed = await compose(intent, { options: coin === 'btc' ? ['bitcoinRBF'] : [] });
        const signed = composed && (await payer.sign(composed.values, composed.tx));
        if (!signed) return;
        w.dispatch(cancelSignTx());
        signed.decision.resolve(false);
        // The form's own sending has to be called off and over before the same bytes go out by the
        // raw way, or both could send them.
        await signed.done;
        intent.txids.push(getTxid(signed.hex, payer.current()));
        log.push(`  signs ${intent.txids[0]!.slice(0, 8)}${describe(coin, signed.hex)}`);
        await troublePush(coin);
        const pushed = w.dispatch(pushRawTransaction(signed.hex, payer.current()));
        intent.told = (await whileLedgersClose(coin, pushed)) ? 'sent' : 'failed';
        readToasts();
      },
      bump: async () => {
        await payer.open(pick(['btc', 'eth']));
        const old = payer
          .history()
          .find((tx) => tx && isTxPending(tx) && tx.rbfParams && findIntent(tx.txid));
        if (!old) return;
        const intent = findIntent(old.txid)!;
        log.push(`bumps ${intent.name}`);
        const { values, tx } = await payer.composeBump(old, 'normal');
        if (tx?.type !== 'final') return;
        // Collected before the bump is sent, because the wallet may no longer hold the old
        // transaction and those built on it afterwards.
        const chained = collectChainedTxs(old.txid, w.getState().wallet.transactions.transactions);
        await sendForm(intent, values, tx);
        if (intent.told === 'failed') return;
        // The form has named them.
        for (const { txid } of chained.flatMap(({ txs }) => txs)) {
          // These spend outputs of the replaced transaction, which will now not exist, so they
          // can't arrive. Chained transactions that belong to no intent are passed over.
          const removed = findIntent(txid);
          if (removed) removed.told = 'failed';
        }
      },
      reopen,
    };
    const EVENTS = {
      mine: (coin: Coin) => chain.control(coin, 'mine', 1),
      pass: (coin: Coin) => chain.control(coin, 'pass', 1),
      receive: (coin: Coin) =>
        chain.control(coin, 'pay', {
          address: w.account(coin).addresses?.unused[0]?.address ?? w.account(coin).descriptor,
          amount: { btc: '900000', eth: '90000000000000000', xrp: '20000000' }[coin],
        }),
      // Loses a transaction that a server had already accepted, so the wallet has to find out
      // later that a payment told as sent is gone.
      forget: async (coin: Coin) => {
        const { pending } = await chain.state(coin);
        if (pending.length) await chain.control(coin, 'drop', pick(pending));
      },
      stand: (coin: Coin) => chain.serve(coin + pick(['', '.2']), { stands: true }),
      slow: (coin: Coin) =>
        chain.serve(coin + pick(['', '.2']), {
          ms: random(800),
          behind: random(4),
          countsBlocks: !random(2),
        }),
      refuse: (coin: Coin) => chain.serve(coin + pick(['', '.2']), { refuses: true }),
      heal: async (coin: Coin) => {
        for (const server of [coin, `${coin}.2`]) await chain.control(server, 'heal');
      },
      refresh: async (coin: Coin) => {
        await payer.open(coin);
        await payer.refresh();
      },
    };

    for (let step = 0; step < STEPS; step++) {
      const coin = pick(COINS);
      const event = pick(Object.keys(EVENTS) as (keyof typeof EVENTS)[]);
      log.push(`${event} ${coin}`);
      // The event strikes one coin while the act draws its own, so trouble may hit the payment at
      // hand or lie in wait for a later one. Either way it comes before the act.
      await EVENTS[event](coin);
      await pick([
        ACTS.pay,
        ACTS.pay,
        ACTS.payToken,
        ACTS.payOwn,
        ACTS.trade,
        ACTS.payAgain,
        ACTS.sendRaw,
        ACTS.bump,
        ACTS.reopen,
      ])();
      readToasts();
    }

    const settle = async () => {
      for (const coin of COINS) {
        // Both servers have to answer properly first. The refresh before the block shows the
        // wallet what is pending, the one after it what was mined.
        await EVENTS.heal(coin);
        await payer.open(coin);
        await payer.refresh();
        await chain.control(coin, 'mine', 1);
        await payer.refresh();
        readToasts();
      }
    };
    log.push('settles');
    // Right after a start no estimate is known yet, and a payment at the usual price of old waits for a cheap block.
    await chain.control('eth', 'fee', '1000000000');
    await settle();
    // Time moves on between the rounds so that what depends on a payment's age comes due, and the
    // next round reads what the wallet says about it.
    elapsed += 10 * MINUTE;
    await settle();
    // Ether that waits behind a payment that is lost for good waits for the next one.
    if ((await chain.state('eth')).pending.length) await pay(addIntent('eth'));
    await settle();
    // A dropped payment of ether counts for three hours while an earlier nonce is free.
    elapsed += 180 * MINUTE;
    await settle();

    const faults: string[] = [];
    for (const { name, told, txids } of intents) {
      const fates = await Promise.all(
        txids.map((txid) => findFate(chain.url, name.split(' ')[0] as Coin, txid)),
      );
      const arrived = fates.filter((fate) => fate === 'arrived').length;
      // An open payment is expected to arrive too. With two transactions, "missing, arrived" is
      // right for an intent told as sent, "arrived, arrived" is a double payment, and one arrival
      // for a failed intent is a fault as well.
      const expected = told === 'sent' || told === 'open' ? 1 : 0;
      if (arrived !== expected || fates.includes('failed'))
        faults.push(`${name} (${txids.map((txid) => txid.slice(0, 8))}) is ${told}, but ${fates}`);
    }
    for (const { symbol, path, availableBalance, descriptor, empty } of w.getState().wallet.accounts) {
      if (empty) continue;
      const balance = await readBalance(chain.url, symbol as Coin, descriptor);
      // The match must be exact to the last unit, so money still held back for a payment that
      // never arrived shows here even if the messages were right.
      if (availableBalance !== balance)
        faults.push(`${symbol} ${path}: ${availableBalance} are free of ${balance}`);
    }
    expect(faults, log.join('\n')).toEqual([]);
  },
);
