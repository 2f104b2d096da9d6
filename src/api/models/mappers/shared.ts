import { mappers } from '../define.ts';
import * as shared from '../shared.ts';

// biome-ignore format: one definition a line
export const {
  TestTypeEnumFromJSON, TestTypeEnumFromJSONTyped, TestTypeEnumToJSON,
  TestSourceFromJSON, TestSourceFromJSONTyped, TestSourceToJSON,
  MobilePlatformEnumFromJSON, MobilePlatformEnumFromJSONTyped, MobilePlatformEnumToJSON,
  SortDirectionEnumFromJSON, SortDirectionEnumFromJSONTyped, SortDirectionEnumToJSON,
  ComparatorEnumFromJSON, ComparatorEnumFromJSONTyped, ComparatorEnumToJSON,
  EntityTypeEnumFromJSON, EntityTypeEnumFromJSONTyped, EntityTypeEnumToJSON,
  ActionAttributeTypeFromJSON, ActionAttributeTypeFromJSONTyped, ActionAttributeTypeToJSON,
  TagFromJSON, TagFromJSONTyped, TagToJSON, instanceOfTag,
  LabelFromJSON, LabelFromJSONTyped, LabelToJSON, instanceOfLabel,
  HttpHeaderFromJSON, HttpHeaderFromJSONTyped, HttpHeaderToJSON, instanceOfHttpHeader,
  LocalizationOptionsFromJSON, LocalizationOptionsFromJSONTyped, LocalizationOptionsToJSON, instanceOfLocalizationOptions,
  InvariantFromJSON, InvariantFromJSONTyped, InvariantToJSON, instanceOfInvariant,
  VariantFromJSON, VariantFromJSONTyped, VariantToJSON, instanceOfVariant,
  VariantVersionFromJSON, VariantVersionFromJSONTyped, VariantVersionToJSON, instanceOfVariantVersion,
  VariantVersionQueryResultFromJSON, VariantVersionQueryResultFromJSONTyped, VariantVersionQueryResultToJSON, instanceOfVariantVersionQueryResult,
  VersionedFlowIdFromJSON, VersionedFlowIdFromJSONTyped, VersionedFlowIdToJSON, instanceOfVersionedFlowId,
  VersionedTestIdFromJSON, VersionedTestIdFromJSONTyped, VersionedTestIdToJSON, instanceOfVersionedTestId,
  PaginatedResponseFromJSON, PaginatedResponseFromJSONTyped, PaginatedResponseToJSON, instanceOfPaginatedResponse,
  RedirectResponseFromJSON, RedirectResponseFromJSONTyped, RedirectResponseToJSON, instanceOfRedirectResponse,
  ErrorResponseGenericFromJSON, ErrorResponseGenericFromJSONTyped, ErrorResponseGenericToJSON, instanceOfErrorResponseGeneric,
  ImageUrlsFromJSON, ImageUrlsFromJSONTyped, ImageUrlsToJSON, instanceOfImageUrls,
  ArtifactUrlsFromJSON, ArtifactUrlsFromJSONTyped, ArtifactUrlsToJSON, instanceOfArtifactUrls,
  DeviceScreenDimensionsFromJSON, DeviceScreenDimensionsFromJSONTyped, DeviceScreenDimensionsToJSON, instanceOfDeviceScreenDimensions,
  AdHocRunInfoFromJSON, AdHocRunInfoFromJSONTyped, AdHocRunInfoToJSON, instanceOfAdHocRunInfo,
  ValidationResultFromJSON, ValidationResultFromJSONTyped, ValidationResultToJSON, instanceOfValidationResult,
  DownloadableFileReferenceFromJSON, DownloadableFileReferenceFromJSONTyped, DownloadableFileReferenceToJSON, instanceOfDownloadableFileReference,
} = mappers(shared);
