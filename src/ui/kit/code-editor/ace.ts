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
import htmlWorker from 'ace-builds/src-min-noconflict/worker-html.js?raw';
import javascriptWorker from 'ace-builds/src-min-noconflict/worker-javascript.js?raw';
import jsonWorker from 'ace-builds/src-min-noconflict/worker-json.js?raw';
import xmlWorker from 'ace-builds/src-min-noconflict/worker-xml.js?raw';

const workers = { html: htmlWorker, javascript: javascriptWorker, json: jsonWorker, xml: xmlWorker };

let isReady = false;

/** The editor with its languages and the workers that check them, all out of this one script. */
export function readyAce(): typeof ace {
  if (!isReady) {
    isReady = true;
    ace.config.set('loadWorkerFromBlob', false);
    for (const [language, source] of Object.entries(workers)) {
      const url = URL.createObjectURL(new Blob([source], { type: 'text/javascript' }));
      ace.config.setModuleUrl(`ace/mode/${language}_worker`, url);
    }
  }
  return ace;
}
