export const BROWSER_KEY = 'brenikconnect_browser';
export const PERMISSIONS_KEY = 'brenikconnect_permissions';
export const CONFIRMATION_KEY = 'brenikconnect_confirmations';

/** Lives as long as the page. */
const temporaries = new Map<string, string>();

const toCookieName = (key: string) => `${encodeURIComponent(key)}=`;

/** Never fails; a value that finds no place is lost. */
export const save = (key: string, value: unknown, temporary = false): void => {
  const text = JSON.stringify(value);
  if (temporary) {
    temporaries.set(key, text);
    return;
  }
  try {
    window.localStorage.setItem(key, text);
  } catch {
    try {
      // Encoded, because a ";" in the text would end the cookie's value.
      // biome-ignore lint/suspicious/noDocumentCookie: the last resort must also work where newer stores don't
      window.document.cookie = `${toCookieName(key)}${encodeURIComponent(text)};`;
    } catch {
      // No page, or one that may keep nothing.
    }
  }
};

const readCookie = (key: string): string | undefined => {
  const name = toCookieName(key);
  const cookie = window.document.cookie.split('; ').find((part) => part.startsWith(name));
  return cookie && decodeURIComponent(cookie.slice(name.length));
};

const readPage = (key: string): string | null | undefined => {
  try {
    const text = window.localStorage.getItem(key);
    if (text) return text;
  } catch {
    // The page may have no storage, but cookies.
  }
  try {
    return readCookie(key);
  } catch {
    return undefined;
  }
};

// biome-ignore lint/suspicious/noExplicitAny: whoever saved the value knows its form
export const load = (key: string, temporary = false): any => {
  const text = temporary ? temporaries.get(key) : readPage(key);
  return text ? JSON.parse(text) : undefined;
};
