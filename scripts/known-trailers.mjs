/** Runs in the page before the application: somebody has answered the introduction to the trailers on this device. */
function answerIntroduction() {
  for (const layout of ['television', 'phone']) {
    const opening = indexedDB.open(layout, 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore('values');
    opening.onsuccess = () => {
      const tips = JSON.stringify({ introDone: true, cueVisits: 3, cueDone: true });
      const writing = opening.result.transaction('values', 'readwrite');
      writing.objectStore('values').put(tips, '@tarn/glimpse-tips');
      writing.oncomplete = () => opening.result.close();
    };
  }
}

/** `target` is a page or a browser context. */
export const knowTrailers = (target) => target.addInitScript(answerIntroduction);
