/*
 * Defines the payload shapes for link agents and link servers: the entities, their query results,
 * connection details and startup messages. The consts are evaluated from top to bottom at import,
 * so a definition must stand above those that embed it. Types follow from the consts through
 * ValueOf, and the matching mapper module picks its functions by export name.
 */
import {
  answer,
  enumeration,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  readOnly,
  required,
  text,
  type ValueOf,
} from './define.ts';

export type LinkAgent = ValueOf<typeof LinkAgent>;
export const LinkAgent = freeForm({
  id: text,
  workspace_id: text,
  label: text,
  version: text,
  link_server_id: text,
  last_heartbeat_time: moment,
  created_time: moment,
  termination_time: moment,
});

export type LinkAgentDistributionFormatEnum = ValueOf<typeof LinkAgentDistributionFormatEnum>;
export const LinkAgentDistributionFormatEnum = enumeration('tbz2', 'zip');

export type LinkAgentQueryResult = ValueOf<typeof LinkAgentQueryResult>;
export const LinkAgentQueryResult = answer({
  link_agents: listOf(LinkAgent),
  cursor: text,
});

/**
 * Must stay above LinkLabel, LinkServer and the two startup models, because each calls
 * one(LinkServerSize) while the module loads; moving it below them would throw a ReferenceError at
 * import.
 */
export type LinkServerSize = ValueOf<typeof LinkServerSize>;
export const LinkServerSize = enumeration('small', 'large');

/**
 * Everything is marked readOnly except link_server_size, termination_time and terminated_by_id.
 */
export type LinkLabel = ValueOf<typeof LinkLabel>;
export const LinkLabel = model({
  id: readOnly(text),
  created_time: readOnly(moment),
  label: readOnly(text),
  cloud_safe_canonical_name: readOnly(text),
  client_certificate: readOnly(text),
  server_certificate: readOnly(text),
  client_fingerprint: readOnly(text),
  client_public_key: readOnly(text),
  server_fingerprint: readOnly(text),
  server_public_key: readOnly(text),
  link_server_image_tag: readOnly(text),
  link_server_size: one(LinkServerSize),
  termination_time: moment,
  terminated_by_id: text,
  workspace_id: readOnly(text),
});

export type LinkServer = ValueOf<typeof LinkServer>;
export const LinkServer = freeForm({
  id: text,
  workspace_id: text,
  label: text,
  host: text,
  port: number,
  fqdn: text,
  size: one(LinkServerSize),
  last_heartbeat_time: moment,
  created_time: moment,
  termination_time: moment,
});

/**
 * Only fqdn and server_public_key are optional here, so a caller can count on host and port but
 * needs a path for a missing fqdn.
 */
export type LinkServerConnection = ValueOf<typeof LinkServerConnection>;
export const LinkServerConnection = answer({
  link_server_id: required(text),
  host: required(text),
  port: required(number),
  fqdn: text,
  client_certificate: required(text),
  server_fingerprint: required(text),
  server_public_key: text,
});

/**
 * Both keys are required, cursor included, whereas LinkAgentQueryResult requires neither. Code
 * shared between the two listings has to allow for the looser one.
 */
export type LinkServerQueryResult = ValueOf<typeof LinkServerQueryResult>;
export const LinkServerQueryResult = answer({
  link_servers: required(listOf(LinkServer)),
  cursor: required(text),
});

/**
 * Every key is required, and size is the one not marked readOnly. Unlike in LinkServerConnection,
 * fqdn may not be left out.
 */
export type LinkServerStartupParameters = ValueOf<typeof LinkServerStartupParameters>;
export const LinkServerStartupParameters = model({
  workspace_id: readOnly(required(text)),
  label: readOnly(required(text)),
  server_certificate: readOnly(required(text)),
  client_fingerprint: readOnly(required(text)),
  client_public_key: readOnly(required(text)),
  fqdn: readOnly(required(text)),
  size: required(one(LinkServerSize)),
});

export type LinkServerStartupRequest = ValueOf<typeof LinkServerStartupRequest>;
export const LinkServerStartupRequest = model({
  id: readOnly(required(text)),
  link_server_id: readOnly(required(text)),
  link_server_image_tag: readOnly(required(text)),
  cloud_safe_canonical_name: readOnly(required(text)),
  tunnel_announce_port: readOnly(required(number)),
  label: readOnly(required(text)),
  size: required(one(LinkServerSize)),
  workspace_id: readOnly(required(text)),
});

export type MultipleLinkServerSelectResult = ValueOf<typeof MultipleLinkServerSelectResult>;
export const MultipleLinkServerSelectResult = answer({
  link_servers: required(listOf(LinkServer)),
});
