import {
  AccessApiFactory,
  AccountApiFactory,
  ApiKeyApiFactory,
  AuthorizationApiFactory,
  AuthorizationPreflightApiFactory,
  BillingApiFactory,
  QuotaApiFactory,
} from './resources/accounts.ts';
import {
  ApplicationApiFactory,
  CredentialsApiFactory,
  EnvironmentApiFactory,
  ValidateUrlApiFactory,
} from './resources/applications.ts';
import { BranchApiFactory, ChatApiFactory, ConversationApiFactory } from './resources/branches.ts';
import { CompanyApiFactory, CompanyDomainApiFactory, SamlApiFactory } from './resources/companies.ts';
import { CoverageApiFactory } from './resources/coverage.ts';
import {
  DataTableApiFactory,
  VariableRowApiFactory,
  VariableTableApiFactory,
} from './resources/data-tables.ts';
import { DatabaseConnectionApiFactory, DatabaseQueryExecutionApiFactory } from './resources/databases.ts';
import { DeploymentApiFactory, EventApiFactory } from './resources/deployments.ts';
import {
  ExecutionClusterApiFactory,
  ExecutionHostApiFactory,
  ExecutionRunnerApiFactory,
  VmImageApiFactory,
} from './resources/execution-hosts.ts';
import { ExecutionApiFactory, ExecutionInputApiFactory, MailboxApiFactory } from './resources/executions.ts';
import {
  ExportApiFactory,
  ExportRequestApiFactory,
  FileUploadApiFactory,
  MobileAppFileApiFactory,
} from './resources/files.ts';
import { FlowApiFactory, SnippetApiFactory } from './resources/flows.ts';
import {
  AnalysisApiFactory,
  MetadataGenerationApiFactory,
  PromptApiFactory,
  TestGenerationApiFactory,
  VisualFindApiFactory,
} from './resources/generation.ts';
import {
  ExternalToolsApiFactory,
  IssueApiFactory,
  OauthTokenApiFactory,
  WorkspaceIntegrationApiFactory,
} from './resources/integrations.ts';
import { LinkAgentApiFactory, LinkLabelApiFactory, LinkServerApiFactory } from './resources/link-servers.ts';
import { MobileDeviceConfigurationApiFactory, MobileTrainingSessionApiFactory } from './resources/mobile.ts';
import { ExecutionNotificationApiFactory, PlanRunApiFactory, ScheduleApiFactory } from './resources/plans.ts';
import {
  MetricApiFactory,
  ReportApiFactory,
  ReportingApiFactory,
  UsageApiFactory,
} from './resources/reports.ts';
import {
  DiagnosticApiFactory,
  HealthApiFactory,
  MiscellaneousPublicApiFactory,
  RazarevoDistributionApiFactory,
} from './resources/service.ts';
import { InsightApiFactory, StateDetectionApiFactory, TestRunApiFactory } from './resources/test-runs.ts';
import {
  FindApiFactory,
  FindModelApiFactory,
  FindSummaryApiFactory,
  TestApiFactory,
  ZerezuzezoOverrideApiFactory,
} from './resources/tests.ts';
import {
  LoginApiFactory,
  ResourceGroupApiFactory,
  RoleApiFactory,
  RoleGrantApiFactory,
  UserApiFactory,
} from './resources/users.ts';
import {
  CopyApiFactory,
  CustomFilterApiFactory,
  NoteApiFactory,
  OrganizationApiFactory,
  OrganizationInvitationApiFactory,
  WorkspaceInfrastructureApiFactory,
} from './resources/workspaces.ts';

/** The application asks some of them; the others are for hosts and services that share this client. */
export const resources = {
  accesss: AccessApiFactory,
  accounts: AccountApiFactory,
  analysiss: AnalysisApiFactory,
  apiKeys: ApiKeyApiFactory,
  applications: ApplicationApiFactory,
  authorizations: AuthorizationApiFactory,
  authorizationPreflights: AuthorizationPreflightApiFactory,
  billings: BillingApiFactory,
  branchs: BranchApiFactory,
  chats: ChatApiFactory,
  companys: CompanyApiFactory,
  companyDomains: CompanyDomainApiFactory,
  conversations: ConversationApiFactory,
  copys: CopyApiFactory,
  coverages: CoverageApiFactory,
  credentialss: CredentialsApiFactory,
  customFilters: CustomFilterApiFactory,
  dataTables: DataTableApiFactory,
  databaseConnections: DatabaseConnectionApiFactory,
  databaseQueryExecutions: DatabaseQueryExecutionApiFactory,
  deployments: DeploymentApiFactory,
  diagnostics: DiagnosticApiFactory,
  environments: EnvironmentApiFactory,
  events: EventApiFactory,
  executions: ExecutionApiFactory,
  executionClusters: ExecutionClusterApiFactory,
  executionHosts: ExecutionHostApiFactory,
  executionInputs: ExecutionInputApiFactory,
  executionNotifications: ExecutionNotificationApiFactory,
  executionRunners: ExecutionRunnerApiFactory,
  exports: ExportApiFactory,
  exportRequests: ExportRequestApiFactory,
  externalToolss: ExternalToolsApiFactory,
  fileUploads: FileUploadApiFactory,
  finds: FindApiFactory,
  findModels: FindModelApiFactory,
  findSummarys: FindSummaryApiFactory,
  flows: FlowApiFactory,
  healths: HealthApiFactory,
  insights: InsightApiFactory,
  issues: IssueApiFactory,
  linkAgents: LinkAgentApiFactory,
  linkLabels: LinkLabelApiFactory,
  linkServers: LinkServerApiFactory,
  logins: LoginApiFactory,
  zerezuzezoOverrides: ZerezuzezoOverrideApiFactory,
  razarevoDistributions: RazarevoDistributionApiFactory,
  mailboxs: MailboxApiFactory,
  metadataGenerations: MetadataGenerationApiFactory,
  metrics: MetricApiFactory,
  miscellaneousPublics: MiscellaneousPublicApiFactory,
  mobileAppFiles: MobileAppFileApiFactory,
  mobileDeviceConfigurations: MobileDeviceConfigurationApiFactory,
  mobileTrainingSessions: MobileTrainingSessionApiFactory,
  notes: NoteApiFactory,
  oauthTokens: OauthTokenApiFactory,
  organizations: OrganizationApiFactory,
  organizationInvitations: OrganizationInvitationApiFactory,
  planRuns: PlanRunApiFactory,
  prompts: PromptApiFactory,
  quotas: QuotaApiFactory,
  reports: ReportApiFactory,
  reportings: ReportingApiFactory,
  resourceGroups: ResourceGroupApiFactory,
  roles: RoleApiFactory,
  roleGrants: RoleGrantApiFactory,
  samls: SamlApiFactory,
  schedules: ScheduleApiFactory,
  snippets: SnippetApiFactory,
  stateDetections: StateDetectionApiFactory,
  tests: TestApiFactory,
  testGenerations: TestGenerationApiFactory,
  testRuns: TestRunApiFactory,
  usages: UsageApiFactory,
  users: UserApiFactory,
  validateUrls: ValidateUrlApiFactory,
  variableRows: VariableRowApiFactory,
  variableTables: VariableTableApiFactory,
  visualFinds: VisualFindApiFactory,
  vmImages: VmImageApiFactory,
  workspaceInfrastructures: WorkspaceInfrastructureApiFactory,
  workspaceIntegrations: WorkspaceIntegrationApiFactory,
};
