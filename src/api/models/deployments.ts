/*
 * Maps deployments, the events around them and the source control details those events carry.
 * SourceControl is the shared part, gathering branches, pull requests, authors and a repository
 * for the deployment event, its update request and the general event. Its holder decides how it is
 * applied: the free-form deployment event passes it untouched, while the others copy its known
 * fields and drop the rest. Nested constants come first because the builders read their mappings
 * while the module loads.
 */
import {
  answer,
  flag,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  required,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { stamps } from './fields.ts';

export type Deployment = ValueOf<typeof Deployment>;
export const Deployment = freeForm({
  id: text,
  organization_id: text,
  application_id: text,
  environment_id: text,
  name: text,
  uri: text,
  ...stamps,
});

export type DeploymentSnapshotAction = ValueOf<typeof DeploymentSnapshotAction>;
export const DeploymentSnapshotAction = model({
  from: required(text),
});

export type DeploymentActions = ValueOf<typeof DeploymentActions>;
/**
 * A flag left undefined is omitted from the JSON, while false is sent, so "not set" and "off" stay
 * distinct.
 */
export const DeploymentActions = model({
  rebaseline_images: flag,
  set_static_baseline: flag,
  snapshot: one(DeploymentSnapshotAction),
});

export type DeploymentMergeAction = ValueOf<typeof DeploymentMergeAction>;
/**
 * Only from is mandatory; without to, the JSON has no such key.
 */
export const DeploymentMergeAction = model({
  from: required(text),
  to: text,
});

export type DeploymentPlanSummary = ValueOf<typeof DeploymentPlanSummary>;
export const DeploymentPlanSummary = model({
  plan_id: text,
  plan_run_id: text,
});

export type DeploymentQueryResult = ValueOf<typeof DeploymentQueryResult>;
export const DeploymentQueryResult = answer({
  deployments: listOf(Deployment),
  cursor: text,
});

export type SourceControlBranch = ValueOf<typeof SourceControlBranch>;
export const SourceControlBranch = model({
  name: required(text),
  html_url: required(text),
});

export type SourceControlPullRequest = ValueOf<typeof SourceControlPullRequest>;
/**
 * id has the type unknown and has to be narrowed before use, whereas number is typed as a number.
 */
export const SourceControlPullRequest = model({
  id: value,
  number: number,
  title: text,
  html_url: text,
});

export type SourceControlAuthor = ValueOf<typeof SourceControlAuthor>;
export const SourceControlAuthor = model({
  id: required(value),
  user_name: required(text),
  name: text,
  email: text,
  html_url: required(text),
  avatar_url: required(text),
  user_type: text,
});

export type SourceControlRepositoryOwner = ValueOf<typeof SourceControlRepositoryOwner>;
export const SourceControlRepositoryOwner = model({
  id: required(value),
  name: required(text),
  owner_type: required(text),
  html_url: required(text),
  avatar_url: text,
});

export type SourceControlRepository = ValueOf<typeof SourceControlRepository>;
export const SourceControlRepository = model({
  id: required(value),
  name: required(text),
  full_name: text,
  owner_name: required(text),
  owner: one(SourceControlRepositoryOwner),
  html_url: required(text),
  is_public: flag,
  checkout_url: text,
});

export type SourceControl = ValueOf<typeof SourceControl>;
/**
 * Singular and plural fields, such as revision and revisions, are independent: neither is filled
 * from the other, so a reader may find just one of them.
 */
export const SourceControl = model({
  revision: text,
  revisions: texts,
  commit_username: text,
  branch_name: text,
  branches: listOf(SourceControlBranch),
  pull_request: one(SourceControlPullRequest),
  pull_requests: listOf(SourceControlPullRequest),
  authors: listOf(SourceControlAuthor),
  repository_url: text,
  repository_name: text,
  repository: one(SourceControlRepository),
});

export type DeploymentEventResult = ValueOf<typeof DeploymentEventResult>;
/**
 * Read as the same object, so a null field stays null here, where a model would leave it out.
 */
export const DeploymentEventResult = freeForm({
  id: text,
  workspace_id: text,
  environment_id: text,
  application_id: text,
  event_time: moment,
  received_time: moment,
  revision: text,
  actions: one(DeploymentActions),
  source_control: one(SourceControl),
  triggered_plan_run_summaries: listOf(DeploymentPlanSummary),
});

export type DeploymentEventQueryResult = ValueOf<typeof DeploymentEventQueryResult>;
/**
 * The list is required, and answer keeps that mark: JSON without it throws the TypeError
 * "deployments is not a list", where DeploymentQueryResult would leave the field undefined.
 */
export const DeploymentEventQueryResult = answer({
  deployments: required(listOf(DeploymentEventResult)),
  cursor: text,
});

export type DeploymentEventUpdateRequest = ValueOf<typeof DeploymentEventUpdateRequest>;
/**
 * Source control taken from a DeploymentEventResult may hold extra keys; writing it through this
 * request strips them. A null field is sent as null, an undefined one is omitted.
 */
export const DeploymentEventUpdateRequest = model({
  source_control: one(SourceControl),
});

export type Event = ValueOf<typeof Event>;
/**
 * Importing this name hides the global Event in that module. Unknown top-level keys are dropped on
 * reading, but whatever lies inside properties and type_specific_fields is kept as received.
 */
export const Event = model({
  id: text,
  workspace_id: required(text),
  environment_id: text,
  application_id: text,
  event_type: text,
  event_time: moment,
  source_control: one(SourceControl),
  received_time: moment,
  revision: text,
  properties: value,
  type_specific_fields: value,
  triggered_plan_run_summaries: listOf(DeploymentPlanSummary),
});

export type EventPlanLabels = ValueOf<typeof EventPlanLabels>;
/**
 * texts doesn't check its input, so a labels value that is not a list is passed on without an
 * error, unlike a listOf field.
 */
export const EventPlanLabels = model({
  labels: texts,
});

export type EventQueryResult = ValueOf<typeof EventQueryResult>;
/**
 * events is optional, so callers have to handle undefined as well as an empty list.
 */
export const EventQueryResult = answer({
  events: listOf(Event),
  cursor: text,
});
