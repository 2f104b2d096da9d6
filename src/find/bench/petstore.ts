/** What an API's documentation needs to have something to show. */

type Operation = [method: string, path: string, operationId: string, summary: string, parameters?: string[]];

/**
 * Rows that share a path, such as `post` and `put` of `/pet`, end in one object under `paths`. The
 * fifth entry names the parts of the path that stand in braces.
 */
const operations: Operation[] = [
  ['post', '/pet', 'addPet', 'Add a new pet to the store'],
  ['put', '/pet', 'updatePet', 'Update an existing pet'],
  ['get', '/pet/findByStatus', 'findPetsByStatus', 'Finds pets by status'],
  ['get', '/pet/{petId}', 'getPetById', 'Find pet by ID', ['petId']],
  ['delete', '/pet/{petId}', 'deletePet', 'Deletes a pet', ['petId']],
  ['get', '/store/inventory', 'getInventory', 'Returns pet inventories by status'],
  ['post', '/store/order', 'placeOrder', 'Place an order for a pet'],
  ['get', '/user/login', 'loginUser', 'Logs user into the system'],
  ['get', '/user/logout', 'logoutUser', 'Logs out current logged in user session'],
];

const paths: Record<string, Record<string, unknown>> = {};
// A row without a fifth entry gets an empty list here, so its operation has no parameters.
for (const [method, path, operationId, summary, names = []] of operations) {
  // Swagger 2.0 demands `required: true` of a parameter in the path.
  const parameters = names.map(name => ({ name, in: 'path', required: true, type: 'integer' }));
  // `/pet/{petId}` splits into an empty string, `pet` and `{petId}`, so the tag is `pet`. It has
  // to match a name in `document.tags` to stand under that description.
  const tags = [path.split('/')[1]];
  // The spread keeps the methods of earlier rows; without it, `put` would replace `post` for
  // `/pet`.
  paths[path] = {
    ...paths[path],
    [method]: { operationId, summary, tags, parameters, responses: { 200: { description: 'Done' } } },
  };
}

const document = {
  swagger: '2.0',
  info: { title: 'Petstore', version: '1.0.0' },
  schemes: ['http'],
  tags: ['pet', 'store', 'user'].map(name => ({ name, description: `All about the ${name}` })),
  securityDefinitions: { api_key: { type: 'apiKey', name: 'api_key', in: 'header' } },
  definitions: { Pet: { type: 'object', properties: { id: { type: 'integer' } } } },
  paths,
};

/**
 * The style sheet and the scripts have relative addresses, so the page must be served from the
 * folder that holds the files of Swagger UI. `validatorUrl: null` keeps it from asking the online
 * validator.
 */
const page = `<!doctype html><meta charset="utf-8"><title>Petstore</title>
  <link rel="stylesheet" href="swagger-ui.css"><div id="ui"></div>
  <script src="swagger-ui-bundle.js"></script><script src="swagger-ui-standalone-preset.js"></script>
  <script>
    SwaggerUIBundle({
      url: '/petstore.json', dom_id: '#ui', layout: 'StandaloneLayout', validatorUrl: null,
      presets: [SwaggerUIBundle.presets.apis, SwaggerUIStandalonePreset],
    });
  </script>`;

/** Files that stand beside those of a package. */
export const petstore: Record<string, string> = {
  '/petstore.html': page,
  '/petstore.json': JSON.stringify(document),
};
