/*
 * Translates the status that a trade has into a label for the history, a tone, and the content of
 * the detail page. Each kind of trade has a list of rows, and a row names the statuses that it
 * covers. The last row names none and takes whatever is left: a sell trade in "PENDING" is in no
 * list, so it gets TR_SELL_STATUS_PENDING and stays open. A new status of the partner therefore
 * counts as pending until a row names it. UNPAID stands apart from the lists and has to be chosen
 * by other means than a status.
 */
import type { MessageId } from '@orvel/content';
import type { ImageName } from './IMAGES.ts';

/** What a trade's detail page shows. */
export interface StatusView {
  /** A spinner without it. */
  image?: ImageName;
  title: MessageId;
  /**
   * The views that show the spinner have no text either, only a title and a support button.
   */
  text?: MessageId;
  /**
   * A pair in fixed order, heading first. Only a successful sale has one here.
   */
  note?: [heading: MessageId, text: MessageId];
  /** The buttons, each by its label. */
  support?: MessageId;
  /**
   * Only the exchange row for "KYC" has this one.
   */
  kyc?: MessageId;
  /**
   * Only buying uses it, in the two rows where the user still has something to do at the gateway.
   */
  gateway?: MessageId;
  /**
   * Only UNPAID has it; no row of the table does.
   */
  resume?: MessageId;
  /**
   * The views of open trades have none. It appears once a trade has ended, and for "KYC".
   */
  back?: MessageId;
}

/**
 * Within a kind no status is listed twice, so the rows with a list may stand in any order. The row
 * without a list has to stay last, or a search from the top would stop there too early.
 */
export interface StatusRow {
  /** The last row of a kind has none, and stands for every other. */
  statuses?: string[];
  /** In the history. */
  label: MessageId;
  /** Only an open trade is watched. */
  tone: 'open' | 'attention' | 'failed' | 'done';
  /**
   * The one row of "spend" has no view, so code that handles every kind has to allow for its
   * absence.
   */
  view?: StatusView;
}

/** By the kind of trade. */
export const TRADE_STATUSES = {
  buy: [
    {
      statuses: ['SUBMITTED', ''],
      label: 'TR_BUY_STATUS_PENDING_GO_TO_GATEWAY',
      tone: 'open',
      view: {
        image: 'COINMARKET_WAITING',
        title: 'TR_BUY_DETAIL_SUBMITTED_TITLE',
        text: 'TR_BUY_DETAIL_SUBMITTED_TEXT',
        gateway: 'TR_BUY_DETAIL_SUBMITTED_GATE',
      },
    },
    {
      statuses: ['WAITING_FOR_USER', 'LOGIN_REQUEST'],
      label: 'TR_BUY_STATUS_ACTION_REQUIRED',
      tone: 'open',
      view: {
        image: 'COINMARKET_WAITING',
        title: 'TR_BUY_DETAIL_WAITING_FOR_USER_TITLE',
        text: 'TR_BUY_DETAIL_WAITING_FOR_USER_TEXT',
        gateway: 'TR_BUY_DETAIL_WAITING_FOR_USER_GATE',
      },
    },
    {
      statuses: ['ERROR', 'BLOCKED'],
      label: 'TR_BUY_STATUS_ERROR',
      tone: 'failed',
      view: {
        image: 'UNI_ERROR',
        title: 'TR_BUY_DETAIL_ERROR_TITLE',
        text: 'TR_BUY_DETAIL_ERROR_TEXT',
        support: 'TR_BUY_DETAIL_ERROR_SUPPORT',
        back: 'TR_BUY_DETAIL_ERROR_BUTTON',
      },
    },
    {
      statuses: ['SUCCESS'],
      label: 'TR_BUY_STATUS_SUCCESS',
      tone: 'done',
      view: {
        image: 'COINMARKET_SUCCESS',
        title: 'TR_BUY_DETAIL_SUCCESS_TITLE',
        text: 'TR_BUY_DETAIL_SUCCESS_TEXT',
        back: 'TR_BUY_DETAIL_SUCCESS_BUTTON',
      },
    },
    {
      label: 'TR_BUY_STATUS_PENDING',
      tone: 'open',
      view: { title: 'TR_BUY_DETAIL_PENDING_TITLE', support: 'TR_BUY_DETAIL_PENDING_SUPPORT' },
    },
  ],
  sell: [
    {
      statuses: ['ERROR', 'BLOCKED', 'CANCELLED', 'REFUNDED'],
      label: 'TR_SELL_STATUS_ERROR',
      tone: 'failed',
      view: {
        image: 'UNI_ERROR',
        title: 'TR_SELL_DETAIL_ERROR_TITLE',
        text: 'TR_SELL_DETAIL_ERROR_TEXT',
        support: 'TR_SELL_DETAIL_ERROR_SUPPORT',
        back: 'TR_SELL_DETAIL_ERROR_BUTTON',
      },
    },
    {
      statuses: ['SUCCESS'],
      label: 'TR_SELL_STATUS_SUCCESS',
      tone: 'done',
      view: {
        image: 'COINMARKET_SUCCESS',
        title: 'TR_SELL_DETAIL_SUCCESS_TITLE',
        text: 'TR_SELL_DETAIL_SUCCESS_TEXT',
        note: ['TR_SELL_DETAIL_SUCCESS_FIXED_RATE_HEADER', 'TR_SELL_DETAIL_SUCCESS_FIXED_RATE_MESSAGE'],
        back: 'TR_SELL_DETAIL_SUCCESS_BUTTON',
      },
    },
    {
      label: 'TR_SELL_STATUS_PENDING',
      tone: 'open',
      view: { title: 'TR_SELL_DETAIL_PENDING_TITLE', support: 'TR_SELL_DETAIL_PENDING_SUPPORT' },
    },
  ],
  exchange: [
    {
      statuses: ['ERROR'],
      label: 'TR_EXCHANGE_STATUS_ERROR',
      tone: 'failed',
      view: {
        image: 'UNI_ERROR',
        title: 'TR_EXCHANGE_DETAIL_ERROR_TITLE',
        text: 'TR_EXCHANGE_DETAIL_ERROR_TEXT',
        support: 'TR_EXCHANGE_DETAIL_ERROR_SUPPORT',
        back: 'TR_EXCHANGE_DETAIL_ERROR_BUTTON',
      },
    },
    {
      statuses: ['SUCCESS'],
      label: 'TR_EXCHANGE_STATUS_SUCCESS',
      tone: 'done',
      view: {
        image: 'COINMARKET_SUCCESS',
        title: 'TR_EXCHANGE_DETAIL_SUCCESS_TITLE',
        text: 'TR_EXCHANGE_DETAIL_SUCCESS_TEXT',
        back: 'TR_EXCHANGE_DETAIL_SUCCESS_BUTTON',
      },
    },
    {
      statuses: ['KYC'],
      label: 'TR_EXCHANGE_STATUS_KYC',
      tone: 'attention',
      view: {
        image: 'UNI_WARNING',
        title: 'TR_EXCHANGE_DETAIL_KYC_TITLE',
        text: 'TR_EXCHANGE_DETAIL_KYC_TEXT',
        support: 'TR_EXCHANGE_DETAIL_KYC_SUPPORT',
        kyc: 'TR_EXCHANGE_DETAIL_KYC_INFO_LINK',
        back: 'TR_EXCHANGE_DETAIL_KYC_BUTTON',
      },
    },
    {
      statuses: ['CONVERTING'],
      label: 'TR_EXCHANGE_STATUS_CONVERTING',
      tone: 'open',
      view: {
        title: 'TR_EXCHANGE_DETAIL_CONVERTING_TITLE',
        support: 'TR_EXCHANGE_DETAIL_CONVERTING_SUPPORT',
      },
    },
    {
      label: 'TR_EXCHANGE_STATUS_CONFIRMING',
      tone: 'open',
      view: { title: 'TR_EXCHANGE_DETAIL_SENDING_TITLE', support: 'TR_EXCHANGE_DETAIL_SENDING_SUPPORT' },
    },
  ],
  spend: [{ label: 'TR_SPEND_STATUS_FINISHED', tone: 'done' }],
} satisfies Record<string, StatusRow[]>;

/**
 * Without statuses it can't be found by a status. Its tone is "attention", so such a trade isn't
 * watched. The type makes the view required, which lets callers read it without a check, unlike
 * that of a plain StatusRow.
 */
export const UNPAID: StatusRow & { view: StatusView } = {
  label: 'TR_TRADE_STATUS_UNPAID',
  tone: 'attention',
  view: {
    image: 'COINMARKET_WAITING',
    title: 'TR_BUY_DETAIL_SUBMITTED_TITLE',
    text: 'TR_EXCHANGE_DETAIL_UNPAID_TEXT',
    resume: 'TR_EXCHANGE_GO_TO_PAYMENT',
  },
};
