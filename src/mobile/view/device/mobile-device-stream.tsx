/*
 * Shows the screenshot and turns pointer events on it into gestures or into a choice of elements
 * or an area. useImageSizes measures the picture, and both the element boxes and the pointer's
 * position are computed from those sizes. useFinger sorts pointer events into taps, long presses
 * and drags, while useElementChoice keeps track of the hovered box. The outcome leaves through
 * recordingEventHandlers, and which handler is used depends on drawHighlightBox and
 * gestureDragMode.
 */
import { type CSSProperties, type PointerEvent, useCallback, useMemo, useRef, useState } from 'react';
import { classNames } from '../../../ui/kit/attributes.ts';
import { useText } from '../../../ui/shell/texts/use-text.ts';
import {
  calculateSelectBoxInfo,
  getClickPointInfo,
  type MobileClickPoint,
  toThreeDecimals,
} from '../../shared/geometry.ts';
import type { Size } from '../../shared/state.ts';
import { CaptureOverlay } from './capture-overlay.tsx';
import { boxId, ElementBoxes, ElementDetails } from './element-boxes.tsx';
import { boxesOf, type HighlightBox } from './highlight-boxes.ts';
import { KeyboardOverlay } from './keyboard-overlay.tsx';
import { type CursorType, MobileCursorZone } from './mobile-cursor-zone.tsx';
import styles from './mobile-device-stream.module.css';
import type { MobileDeviceStreamProps } from './types.ts';
import { useElementChoice } from './use-element-choice.ts';
import { useFinger } from './use-finger.ts';

/**
 * Stands for a picture not yet measured. A natural width of zero yields no boxes and no pointer
 * position, which also avoids a division by zero.
 */
const noSize: Size = { width: 0, height: 0 };

/** The screenshot as it is shown, and its own size. */
function useImageSizes() {
  const image = useRef<HTMLImageElement>(null);
  const [{ shown, natural }, setSizes] = useState({ shown: noSize, natural: noSize });
  // Runs after each loaded picture and each change of layout. The shown size is in CSS pixels, the
  // natural one in pixels of the screenshot.
  const measure = useCallback(() => {
    const { clientWidth, clientHeight, naturalWidth, naturalHeight } = image.current!;
    setSizes(before => {
      const isSame =
        before.shown.width === clientWidth &&
        before.shown.height === clientHeight &&
        before.natural.width === naturalWidth &&
        before.natural.height === naturalHeight;
      // Returning the old object keeps the identity of both sizes, so a new picture of the same
      // size does not cause the boxes to be computed again.
      if (isSame) return before;
      return {
        shown: { width: clientWidth, height: clientHeight },
        natural: { width: naturalWidth, height: naturalHeight },
      };
    });
  }, []);
  // Its identity has to be stable, or React would detach and attach the image on each render.
  // Because it returns a cleanup, React calls that on removal instead of passing null.
  const attach = useCallback(
    (element: HTMLImageElement) => {
      image.current = element;
      // Catches a resized window or panel. A new natural size in an unchanged layout is caught by
      // onLoad instead.
      const observer = new ResizeObserver(measure);
      observer.observe(element);
      return () => observer.disconnect();
    },
    [measure],
  );
  return { image, shown, natural, attach, measure };
}

/** The device's screen. The pointer is a finger on it, or picks what a form asks for. */
export function MobileDeviceStream(props: MobileDeviceStreamProps) {
  const { deviceImage, deviceInfo, pageSource, drawHighlightBox, highlightType, showsOutOfBounds } = props;
  const { gestureDragMode, disableInteractions, recordingEventHandlers, selectedElement, foundArea } = props;
  const { keyboardOverlay, windowSize, overlay, onDismissOverlay, textEnterActive } = props;
  const text = useText('trainer');
  const { image, shown, natural, attach, measure } = useImageSizes();
  const scaleFactor = deviceInfo?.pixelRatio ?? 1;

  // Boxes are needed outside picking too, since the place of a selected element is looked up among
  // them.
  const isShowingElement = drawHighlightBox || selectedElement !== undefined;
  const boxes = useMemo(
    () =>
      pageSource && isShowingElement
        ? boxesOf(pageSource, { shown, natural, scaleFactor, showsOutOfBounds }, highlightType)
        : [],
    [pageSource, isShowingElement, shown, natural, scaleFactor, showsOutOfBounds, highlightType],
  );
  // Without a point the element is reported without coordinates. With one they are fractions of
  // the box: a point at x 90 in a box with left 40 and width 200 gives (90 - 40) / 200 = 0.25.
  // Neither division can be by zero, because boxesOf drops boxes without width or height.
  const choice = useElementChoice(drawHighlightBox ? boxes : none, pageSource ?? {}, (box, at) => {
    const { left, top, width, height } = box.place;
    const within = at && {
      xPercent: toThreeDecimals((at.x - left) / width),
      yPercent: toThreeDecimals((at.y - top) / height),
    };
    recordingEventHandlers.onSelectFunc?.({
      element: box.element,
      ...(within && { coordinatesWithinElement: within }),
    });
  });
  // Compared by xpath, as the selected element was parsed from JSON and is never the same object
  // as the one in the page source. It stays undefined if the element has no box.
  const selected = selectedElement && boxes.find(({ element }) => element.xpath === selectedElement.xpath);
  const focused = choice.hovered ?? selected;

  // The ratio is shown pixels per screenshot pixel: 300 shown for 1200 natural gives 0.25.
  const pointOf = (event: PointerEvent): MobileClickPoint | undefined =>
    image.current && natural.width
      ? getClickPointInfo(event, image.current, shown.width / natural.width)
      : undefined;
  const { onTapEventFunc, onLongPressFunc, onScrollFunc, onSelectFunc } = recordingEventHandlers;
  // True for choosing an element as well as for drawing an area. Long presses are off in both; a
  // tap chooses an element in the first and does nothing in the second.
  const isPicking = drawHighlightBox || gestureDragMode === 'box';
  const finger = useFinger({
    pointOf,
    onTap: drawHighlightBox ? choice.choose : isPicking ? undefined : onTapEventFunc,
    onLongPress: isPicking ? undefined : onLongPressFunc,
    // In the mode "none" a drag is dropped, so that a slip while choosing an element does not
    // scroll the device.
    onDrag(from, to) {
      if (gestureDragMode === 'box') {
        const { xPercent, yPercent, widthPercent, heightPercent } = calculateSelectBoxInfo([from, to], to);
        onSelectFunc?.({ area: { xPercent, yPercent, widthPercent, heightPercent } });
      } else if (gestureDragMode === 'scroll') onScrollFunc?.({ from, to });
    },
  });
  // The box under the pointer while an area is still being drawn; the area is reported only by
  // onDrag.
  const drawn =
    finger.line && gestureDragMode === 'box'
      ? calculateSelectBoxInfo(finger.line, finger.line[1])
      : undefined;
  // The order matters: a busy device shows the clock whatever else is going on.
  const cursor: CursorType = overlay
    ? 'clock'
    : gestureDragMode === 'box'
      ? 'crosshair'
      : drawHighlightBox
        ? 'default'
        : 'circle';

  // The focus stays on the list, and the active option is named by its id. That id comes from the
  // index in boxes, so ElementBoxes must get the same array in the same order.
  const role = drawHighlightBox
    ? {
        role: 'listbox',
        tabIndex: 0,
        'aria-label': text('trainer.assert.select'),
        'aria-activedescendant': choice.hovered && boxId(boxes.indexOf(choice.hovered)),
        onKeyDown: choice.onKeyDown,
      }
    : { role: 'application', 'aria-label': text('trainer.mobile.stream.alt') };
  // The area found is kept in fractions of the screen, despite its field names: an xPercent of
  // 0.25 on a screen shown 400 wide puts the left edge at 100 pixels.
  return (
    <div className={classNames(styles.screen, disableInteractions && styles.disabled)}>
      <MobileCursorZone
        disabled={disableInteractions}
        type={cursor}
        content={
          <div
            className={styles.surface}
            data-testid="device-screen"
            {...role}
            {...(!disableInteractions && finger.handlers)}
            onPointerMove={event => {
              // This onPointerMove replaces the one spread in from finger.handlers, so it has to
              // pass the event on, or drags would not be followed.
              finger.handlers.onPointerMove(event);
              const point = drawHighlightBox && pointOf(event);
              if (!point) return;
              // The arrow keys go through what lies under the pointer.
              if (!textEnterActive) event.currentTarget.focus({ preventScroll: true });
              choice.hover(point);
            }}
            onPointerLeave={choice.leave}
          >
            <img
              ref={attach}
              src={`data:image/png;base64,${deviceImage}`}
              alt=""
              decoding="sync"
              draggable={false}
              style={
                { '--device-ratio': natural.height ? natural.width / natural.height : 0.5 } as CSSProperties
              }
              onLoad={measure}
            />
            {drawHighlightBox && <ElementBoxes boxes={boxes} focused={focused} />}
            {!drawHighlightBox && selected && <ElementBoxes boxes={[selected]} focused={selected} />}
            {focused && <ElementDetails box={focused} screen={shown} />}
            {foundArea && (
              <i
                data-testid="found-area"
                className={styles.drawn}
                style={{
                  left: foundArea.xPercent * shown.width,
                  top: foundArea.yPercent * shown.height,
                  width: foundArea.widthPercent * shown.width,
                  height: foundArea.heightPercent * shown.height,
                }}
              />
            )}
            {drawn && (
              <i
                className={styles.drawn}
                style={{ left: drawn.x1, top: drawn.y1, width: drawn.width, height: drawn.height }}
              />
            )}
          </div>
        }
      />
      {keyboardOverlay?.isShown && !isPicking && (
        <KeyboardOverlay keyboardBounds={keyboardOverlay.bounds} windowSize={windowSize} />
      )}
      {overlay && <CaptureOverlay overlay={overlay} onDismiss={onDismissOverlay} />}
    </div>
  );
}

/**
 * One shared array, so that useElementChoice gets the same list on each render while no element is
 * being picked.
 */
const none: readonly HighlightBox[] = [];
