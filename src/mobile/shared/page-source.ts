export type {
  PageSourceAndElementsMap,
  PageSourceElement,
  PageSourceElementsMap,
} from '../../model/page/page-source.ts';
export { ancestorsOf, isPressable } from '../../model/page/page-source.ts';
