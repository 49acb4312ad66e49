/** Serves `static`, in the folder in which it is started. The port may follow the command. */
import { notFound, serveFilePath, start } from './server';

serveFilePath('static');
start(new Map([['/', notFound]]), process.argv[2] || '5001');
