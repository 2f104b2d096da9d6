/*
 * Declares the endpoints through which link agents and link servers register, report that they are
 * alive, and are found, listed or removed. An agent's life runs from the startup post through
 * repeated heartbeats to termination or removal, and its heartbeat path needs an id, so startup
 * comes first. Servers follow a similar course, and agents ask for their server's connection by
 * agent id. Labels tie the two sides together when a server is selected.
 */
import type {
  LinkAgent,
  LinkAgentQueryResult,
  LinkLabel,
  LinkServer,
  LinkServerConnection,
  LinkServerStartupParameters,
  MultipleLinkServerSelectResult,
  RedirectResponse,
} from '../../models/index.ts';
import { body, del, get, ifMatch, need, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';

/**
 * Startup posts to the collection without an id in the path and answers a LinkAgent; heartbeat
 * then puts a LinkAgent body to that agent's own path. getLinkServerForAgent answers a
 * LinkServerConnection, not a LinkServer. The distribution entry answers a redirect and needs only
 * the platform.
 */
export const { LinkAgentApi, LinkAgentApiFactory, LinkAgentApiFetchParamCreator, LinkAgentApiFp } = resource(
  'LinkAgentApi',
  {
    cleanupLinkAgents: get('/cron/linkAgents/cleanup').response(),
    getLinkServerForAgent: get('/linkAgents/{id}/linkServer').answers<LinkServerConnection>(),
    linkAgentHeartbeat: put('/linkAgents/{id}/heartbeat', body<LinkAgent>('linkAgent')).response(),
    onLinkAgentStartup: post('/linkAgents', body<LinkAgent>('linkAgent')).answers<LinkAgent>(),
    queryLinkAgents: get(
      '/linkAgents',
      need('workspace_id'),
      'label',
      'active',
      ...page,
    ).answers<LinkAgentQueryResult>(),
    redirectToLatestDistribution: get(
      '/linkAgents/distributions/latest',
      need('platform'),
      'format',
      'architecture',
    ).answers<RedirectResponse>(),
    removeLinkAgent: del('/linkAgents/{id}').answers<LinkAgent>(),
    terminateLinkAgent: post('/linkAgents/{id}/terminate').response(),
  },
);

/**
 * Labels can only be read and patched by id here; no entry creates, lists or removes them.
 */
export const { LinkLabelApi, LinkLabelApiFactory, LinkLabelApiFetchParamCreator, LinkLabelApiFp } = resource(
  'LinkLabelApi',
  {
    getLinkLabel: get('/linkLabels/{id}').answers<LinkLabel>(),
    updateLinkLabel: patch('/linkLabels/{id}', body<LinkLabel>('linkLabel'), ifMatch).answers<LinkLabel>(),
  },
);

/**
 * Unlike an agent, a server already has its id at startup, since the id is part of the path.
 * selectLinkServer takes one label and answers one server; selectLinkServers takes labels and
 * answers a combined result. The word select fills the same place as an id, so /linkServers/select
 * can't also serve as the read path of a server with that id.
 */
export const { LinkServerApi, LinkServerApiFactory, LinkServerApiFetchParamCreator, LinkServerApiFp } =
  resource('LinkServerApi', {
    cleanupLinkServers: get('/cron/linkServers/cleanup').response(),
    getLinkServer: get('/linkServers/{id}').answers<LinkServer>(),
    linkServerHeartbeat: put('/linkServers/{id}/heartbeat', body<LinkServer>('linkServer')).response(),
    onLinkServerStartup: post(
      '/linkServers/{id}/startup',
      body<LinkServerStartupParameters>('linkServerStartupParameters'),
    ).answers<LinkServer>(),
    removeLinkServer: del('/linkServers/{id}').answers<LinkServer>(),
    selectLinkServer: get('/linkServers/select', need('workspace_id'), need('label')).answers<LinkServer>(),
    selectLinkServers: get(
      '/linkServers/selectMultiple',
      need('workspace_id'),
      need('labels'),
    ).answers<MultipleLinkServerSelectResult>(),
  });
