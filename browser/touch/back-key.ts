import { answerBack } from '../react-native/remote/back-handler';

let unanswered = false;

/** An open sheet hears the key on the document and keeps it; the others are asked at the window, newest first. */
function pressBack(): boolean {
  unanswered = false;
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }));
  return !unanswered;
}

/** Escape is the phone's back key. So is the browser's own way back, as long as the application has somewhere to go. */
export function takeBackKey(): void {
  window.addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !event.repeat) unanswered = !answerBack();
  });
  history.pushState(null, '');
  window.addEventListener('popstate', () => {
    if (pressBack()) history.pushState(null, '');
    else history.back();
  });
}
