/*
 * Loads Ace with its languages, themes and extensions, and sets up its workers on the first call
 * of `readyAce`. The modules after the first import register themselves with Ace, so it has to
 * come first. The `?url` imports give only the addresses of the worker scripts.
 */
import ace from 'ace-builds';
import 'ace-builds/src-noconflict/ext-language_tools';
import 'ace-builds/src-noconflict/ext-searchbox';
import 'ace-builds/src-noconflict/mode-graphqlschema';
import 'ace-builds/src-noconflict/mode-html';
import 'ace-builds/src-noconflict/mode-javascript';
import 'ace-builds/src-noconflict/mode-json';
import 'ace-builds/src-noconflict/mode-mysql';
import 'ace-builds/src-noconflict/mode-pgsql';
import 'ace-builds/src-noconflict/mode-sql';
import 'ace-builds/src-noconflict/mode-sqlserver';
import 'ace-builds/src-noconflict/mode-xml';
import 'ace-builds/src-noconflict/theme-chrome';
import 'ace-builds/src-noconflict/theme-tomorrow_night';
import htmlWorker from 'ace-builds/src-min-noconflict/worker-html.js?url';
import javascriptWorker from 'ace-builds/src-min-noconflict/worker-javascript.js?url';
import jsonWorker from 'ace-builds/src-min-noconflict/worker-json.js?url';
import xmlWorker from 'ace-builds/src-min-noconflict/worker-xml.js?url';

/**
 * The keys become part of Ace's module names: `json` is registered as `ace/mode/json_worker`.
 */
const workers = { html: htmlWorker, javascript: javascriptWorker, json: jsonWorker, xml: xmlWorker };

/**
 * Shared by all editors, as Ace's configuration is, so it is set once.
 */
let isReady = false;

/** The editor with its languages. Each has a worker that checks it, which is loaded once it is shown. */
export function readyAce(): typeof ace {
  if (!isReady) {
    isReady = true;
    // Ace then starts a worker from its address directly instead of through a blob.
    ace.config.set('loadWorkerFromBlob', false);
    for (const [language, address] of Object.entries(workers)) {
      ace.config.setModuleUrl(`ace/mode/${language}_worker`, address);
    }
  }
  return ace;
}
