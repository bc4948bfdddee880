/** The page's messages: it waits for a document, shows one, or can't show it. */
type PdfMessage = { state: 'ready' | 'shown' | 'failed'; reason?: string };

/**
 * Returns the page that shows a document. `openPdf(base64)` opens one. Pages are drawn when they come near, and removed when
 * they are far: large documents fill a phone's memory.
 */
export const pdfPage = (library: string) => `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=5">
<style>
html, body { margin: 0; background: #F3F5F9 }
main { display: grid; gap: 12px; padding: 12px }
section { overflow: hidden; border-radius: 6px; background: #fff; box-shadow: 0 1px 6px rgba(15, 23, 40, 0.12) }
canvas { display: block; width: 100% }
</style>
${library}
</head>
<body>
<main></main>
<script type="module">
const tell = (message) => window.ReactNativeWebView.postMessage(JSON.stringify(message));
const draw = async (file, place) => {
  const page = await file.getPage(place.number);
  const plain = page.getViewport({ scale: 1 });
  place.style.aspectRatio = plain.width + '/' + plain.height;
  // Sharp also when it is made larger with two fingers.
  const scale = place.clientWidth * Math.min(3, Math.max(2, devicePixelRatio)) / plain.width;
  const viewport = page.getViewport({ scale });
  const canvas = Object.assign(document.createElement('canvas'), { width: viewport.width, height: viewport.height });
  await page.render({ canvas, viewport }).promise;
  const { items } = await page.getTextContent();
  canvas.setAttribute('role', 'img');
  canvas.setAttribute('aria-label', items.map(({ str }) => str).join(' ').trim());
  if (place.isNear) place.replaceChildren(canvas);
};
const open = async (base64) => {
  const data = Uint8Array.from(atob(base64), (sign) => sign.charCodeAt(0));
  const file = await pdfjsLib.getDocument({ data, isEvalSupported: false }).promise;
  const first = (await file.getPage(1)).getViewport({ scale: 1 });
  const places = Array.from({ length: file.numPages }, (_, at) => {
    const place = Object.assign(document.createElement('section'), { number: at + 1 });
    place.style.aspectRatio = first.width + '/' + first.height;
    return place;
  });
  document.querySelector('main').replaceChildren(...places);
  const watch = new IntersectionObserver((seen) => {
    for (const { target, isIntersecting } of seen) {
      if (target.isNear === isIntersecting) continue;
      target.isNear = isIntersecting;
      if (isIntersecting) draw(file, target).catch((error) => console.warn(error));
      else target.replaceChildren();
    }
  }, { rootMargin: '150%' });
  places[0].isNear = true;
  await draw(file, places[0]);
  for (const place of places) watch.observe(place);
};
window.openPdf = (base64) => open(base64).then(
  () => tell({ state: 'shown' }),
  (error) => tell({ state: 'failed', reason: String(error) }),
);
tell({ state: 'ready' });
</script>
</body>
</html>`;

export const readPdfMessage = (text: string): PdfMessage | undefined => {
  try {
    const message = JSON.parse(text);
    return typeof message?.state === 'string' ? message : undefined;
  } catch {
    return undefined;
  }
};
