/**
 * For tests: workers that give their server little time, while their own start may take as long as ever.
 * The machine may be busy.
 */
export const impatient = (startWorker: () => Worker) => (): Worker => {
  const worker = startWorker();
  const post = worker.postMessage.bind(worker);
  worker.postMessage = (message: { settings?: object }) =>
    post(message.settings ? { ...message, settings: { ...message.settings, timeout: 700 } } : message);
  return worker;
};
