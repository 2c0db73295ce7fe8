// The far end of a push connection, played by the original packages.
import { createServer } from "node:http";
import { Server } from "socket.io";
import { io } from "socket.io-client";

const [role, address, userId, key] = process.argv.slice(2);
if (role === "serve") {
  // Port 0 lets the system pick a free port, which is printed for the starting program to read.
  const http = createServer().listen(0, () => console.log(http.address().port));
  new Server(http).on("connection", socket => {
    socket.emit("message", { hello: socket.handshake.query.userId });
    // A cut closes the connection underneath; other orders come back with a binary attachment.
    socket.on("command", order => (order.cut ? socket.conn.close() : socket.emit("u", order, Buffer.from("bytes"))));
  });
} else {
  io(address, { transports: ["websocket"], query: { userId, key } }).on("message", message => console.log(JSON.stringify(message)));
}
