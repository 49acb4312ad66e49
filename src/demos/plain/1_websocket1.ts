/*
 * Joins a chat over a WebSocket and writes what arrives, and each change of the connection, on a
 * board. Keys are listened to only between opening and closing, so nothing is sent on a socket
 * that isn't open yet.
 */
import { developmentServer } from '../settings';

const chat = document.querySelector('#chat') as HTMLInputElement;
const board = document.querySelector('#console') as HTMLElement;

/** The board keeps so many of the newest lines. */
const lineCount = 25;

const Console = {
  log(text: string): void {
    const line = document.createElement('p');
    line.textContent = text;
    board.append(line);
    // The oldest line stands first, so it is the first to go.
    while (board.children.length > lineCount) board.firstElementChild?.remove();
    board.scrollTop = board.scrollHeight;
  },
};

document.querySelector('#notice')?.remove();
if ('WebSocket' in window) connect();
else Console.log('Error: WebSocket is not supported by this browser.');

function connect(): void {
  // A page loaded over https may not open an unencrypted socket, so the scheme follows the page's.
  const scheme = location.protocol === 'http:' ? 'ws' : 'wss';
  const socket = new WebSocket(`${scheme}://${developmentServer}/brevashop/websocket/chat`);
  socket.onopen = () => {
    Console.log('Info: WebSocket connection opened.');
    chat.onkeydown = ({ key, isComposing }) => {
      // Enter also ends a word that is being put together.
      if (key === 'Enter' && !isComposing) sendMessage(socket);
    };
  };
  socket.onmessage = ({ data }) => Console.log(String(data));
  socket.onclose = () => {
    chat.onkeydown = null;
    Console.log('Info: WebSocket closed.');
  };
}

/**
 * Sends what is typed and empties the field; an empty field sends nothing. The text isn't put on
 * the board here: it appears when the server sends it back.
 */
function sendMessage(socket: WebSocket): void {
  if (!chat.value) return;
  socket.send(chat.value);
  chat.value = '';
}
