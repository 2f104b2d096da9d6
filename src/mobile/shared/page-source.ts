export type {
  PageSourceAndElementsMap,
  PageSourceElement,
  PageSourceElementsMap,
} from '../../model/page/page-source.ts';
export { ancestorsOf } from '../../model/page/page-source.ts';
