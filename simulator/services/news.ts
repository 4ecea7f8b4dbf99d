/*
 * Serves a fixed list of news posts and draws a thumbnail for each from its place in that list.
 * The list's answer points to the thumbnails by number, and the second route turns that number
 * back into a picture. Nothing is random or stored, so the same request gives the same answer.
 */
import { type Service, svg } from './service.ts';

const HOST = 'news.vexlon.example';

/** Title and description, newest first. */
const POSTS = [
  [
    'Check your backup before you need it',
    'A recovery seed that was never tested is only a hope. Your device can check every word in five minutes, without wiping anything.',
  ],
  [
    'What a transaction fee really pays for',
    'Fees follow the size of a transaction, not its amount. Here is how to pay less when you can wait, and how to speed things up when you can’t.',
  ],
  [
    'Hidden wallets, explained',
    'A passphrase opens a wallet of its own. Learn when that helps, and why a single wrong letter shows you an empty one.',
  ],
  [
    'Trust the screen of your device',
    'A computer can show you any address. Why the few seconds spent comparing it on the device are the best protection there is.',
  ],
  [
    'Taproot accounts have arrived',
    'The newest kind of Bitcoin address makes complex payments look like simple ones. What changes for you, and what stays.',
  ],
  [
    'Five signs of a phishing message',
    'Nobody from our team will ever ask for your recovery seed. These are the tricks that we see most often.',
  ],
  [
    'Why you get a new address every time',
    'Reusing an address ties your payments together for everyone to see. Fresh ones cost nothing.',
  ],
  [
    'Where to keep your recovery seed',
    'Paper, steel or both? A calm look at fire, water, burglars and forgetfulness.',
  ],
  [
    'Labels that only you can read',
    'Name your accounts and payments. The labels are encrypted with a key from your device before they are saved.',
  ],
  [
    'Tokens on Ethereum: a short guide',
    'Anyone can make a token and give it any name. How to tell the one you want from its imitations.',
  ],
  [
    'Connect through Tor',
    'Servers don’t need to know where you are. One switch keeps your IP address to yourself.',
  ],
] as const;

/** Hills under a sun, in other colours and shapes for each post. */
function drawThumbnail(index: number) {
  // Steps of 67 degrees keep neighbours apart: post 0 has hue 150, post 1 has 217, and post 4
  // wraps from 418 to 58.
  const hue = (150 + index * 67) % 360;
  // Each row lies 52 lower and is darker, with a lightness of 62, 47 and 32 percent, so the
  // nearest hills are the darkest.
  const hills = [0, 1, 2].map((row) => {
    const y = (point: number) =>
      Math.round(215 + row * 52 + 42 * Math.sin(index * 2.3 + row * 1.9 + point * 1.7));
    // The second control point is as high as the curve's end, and `S` mirrors it, so the two
    // curves join without a kink. `V390H0z` then fills down to the bottom edge.
    return `<path d="M0 ${y(0)}C120 ${y(1)} 200 ${y(2)} 320 ${y(2)}S520 ${y(3)} 640 ${y(4)}V390H0z" fill="hsl(${hue + row * 8} 42% ${62 - row * 15}%)"/>`;
  });
  // The centre moves between 200 and 450, so the whole sun stays inside the width of 640.
  const sun = `<circle cx="${200 + ((index * 170) % 260)}" cy="130" r="52" fill="hsl(${hue} 70% 96%)"/>`;
  // Later shapes cover earlier ones: sky, then sun, then hills.
  return svg([640, 390], `<path d="M0 0h640v390H0z" fill="hsl(${hue} 52% 82%)"/>${sun}${hills.join('')}`);
}

export const news: Service = {
  hosts: [HOST],
  // Without a limit all posts are given, and a limit above their number does no harm. A link's
  // last part comes from the title: "Hidden wallets, explained" becomes
  // "hidden-wallets-explained".
  start: () => ({
    routes: [
      [
        'GET',
        '/posts',
        ({ query }) => ({
          json: POSTS.slice(0, Number(query.limit ?? POSTS.length)).map(([title, description], index) => ({
            title,
            description,
            link: `https://blog.vexlon.example/${title.toLowerCase().replace(/\W+/g, '-')}`,
            thumbnail: `https://${HOST}/thumbnails/${index}.svg`,
          })),
        }),
      ],
      ['GET', /^\/thumbnails\/(\d+)\.svg$/, ({ params: [index] }) => drawThumbnail(Number(index))],
    ],
  }),
};
