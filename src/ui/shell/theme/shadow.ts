/** Of the layers from the light's point of view: straight, around the edges, and from everywhere. */
const opacities = [0.12, 0.08, 0.06];

/**
 * Three layers as one CSS shadow: four numbers each for horizontal and vertical offset, blur and spread.
 * For themes that hosts add.
 */
export function createShadow(themeType: string, ...pixels: number[]): string {
  const color = themeType === 'light' ? '0, 0, 0' : '255, 255, 255';
  return opacities
    .map((opacity, layer) => {
      const sizes = pixels.slice(layer * 4, layer * 4 + 4).map(size => `${size}px`);
      return `${sizes.join(' ')} rgba(${color}, ${opacity})`;
    })
    .join(',');
}
