/**
 * Shows the PDF that `?file=` names. Every page has its texts as elements from the start, so that steps find them
 * wherever they stand; its drawing comes when it is scrolled into view.
 */
export const viewerPage = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<title>PDF</title>
<link rel="stylesheet" href="/engine/web/pdf_viewer.css">
<style>
  body { margin: 0; background: #e5e7eb; font: 16px system-ui, sans-serif; }
  #__vorn_pdf_viewer { padding: 16px 0; }
  .page { position: relative; margin: 0 auto 16px; background: white; box-shadow: 0 1px 4px rgb(0 0 0 / 25%); }
  canvas { display: block; }
  #problem { padding: 24px; color: #991b1b; }
</style>
<main id="__vorn_pdf_viewer"></main>
<script type="module">
  import { getDocument, GlobalWorkerOptions, TextLayer } from '/engine/build/pdf.min.mjs';
  GlobalWorkerOptions.workerSrc = '/engine/build/pdf.worker.min.mjs';
  const scale = 1.25;
  const viewer = document.getElementById('__vorn_pdf_viewer');
  const file = new URLSearchParams(location.search).get('file') ?? '';
  document.title = decodeURIComponent(file).replace(/^.*[/]/, '');

  const drawings = new Map();
  const observer = new IntersectionObserver(entries => {
    for (const { isIntersecting, target } of entries) {
      if (!isIntersecting) continue;
      observer.unobserve(target);
      drawings.get(target)();
    }
  }, { rootMargin: '800px' });

  async function show(page) {
    const viewport = page.getViewport({ scale });
    const sheet = document.createElement('section');
    sheet.className = 'page';
    sheet.style.width = viewport.width + 'px';
    sheet.style.height = viewport.height + 'px';
    sheet.style.setProperty('--scale-factor', scale);
    sheet.style.setProperty('--total-scale-factor', scale);
    const canvas = document.createElement('canvas');
    const texts = document.createElement('div');
    texts.className = 'textLayer';
    sheet.append(canvas, texts);
    viewer.append(sheet);
    drawings.set(sheet, () => {
      const ratio = devicePixelRatio;
      canvas.width = viewport.width * ratio;
      canvas.height = viewport.height * ratio;
      canvas.style.width = viewport.width + 'px';
      return page.render({ canvas, viewport, transform: [ratio, 0, 0, ratio, 0, 0] }).promise;
    });
    observer.observe(sheet);
    await new TextLayer({ textContentSource: page.streamTextContent(), container: texts, viewport }).render();
  }

  try {
    const pdf = await getDocument({
      // Beside this page, under the same key.
      url: location.pathname.replace(/viewer$/, '') + file.replace(/^[/]+/, ''),
      cMapUrl: '/engine/cmaps/',
      cMapPacked: true,
      standardFontDataUrl: '/engine/standard_fonts/',
      wasmUrl: '/engine/wasm/',
    }).promise;
    for (let number = 1; number <= pdf.numPages; number++) await show(await pdf.getPage(number));
  } catch (error) {
    const problem = document.createElement('p');
    problem.id = 'problem';
    problem.textContent = 'This PDF cannot be shown: ' + error.message;
    viewer.append(problem);
  }
</script>
</html>
`;
