/*
 * Runs two conversations over real sockets and stops with an exception if an expected message
 * stays away. First the engine's PushSocket talks to a Node server, then a Node client joins a
 * local backend. Both sides' messages end up in one list, which Expect searches while it runs
 * frames. Each Expect empties the list, so the calls must keep the order in which the messages are
 * caused.
 */
#:project ../../backend/Backend.csproj
#:project ../../engine/Engine.csproj
#:property PublishAot=false
// Lets the client's push connection and the backend's push server each talk to the original socket.io packages.
using System.Diagnostics;
using System.Net.Http.Json;
using System.Text;
using System.Text.Json.Nodes;
using Backend.Core;
using Engine;

MainThread.Claim();
SynchronizationContext.SetSynchronizationContext(null); // no frames run while this program waits
var heard = new List<string>();

// The client and their server.
using var server = Node("serve");
// The server prints its port as its first line, once it is listening, so this also waits for it to
// be ready.
var port = server.StandardOutput.ReadLine();
var socket = new PushSocket(new Uri($"ws://127.0.0.1:{port}/socket.io/"), "userId=bobby");
// Attachments are decoded into the same text, so that the echoed bytes can be searched for like
// words.
socket.Received += message => heard.Add(message.Name + message.Arguments.First + string.Concat(message.Attachments.Select(Encoding.UTF8.GetString)));
socket.Open();
Expect("a greeting", "bobby");
socket.Emit("command", new { chips = 5 });
Expect("an echo with bytes", "bytes");
socket.Emit("command", new { cut = true });
// Nothing here opens the socket again: a second greeting means that it reconnected by itself with
// the same query.
Expect("a greeting after the connection broke", "bobby");
socket.Close();

// Their client and the backend.
var folder = Directory.CreateTempSubdirectory();
await using var backend = await LocalBackend.StartAsync(new BackendOptions { DataFolder = folder.FullName });
var device = (await Ask("init", new { uniqueId = "check", locale = "en_GB" }))["deviceId"];
var session = (await Ask("quickSignup", new { deviceId = device, password = "mossy-fin-orb", age = true }))["session"]!["id"];
var heartbeat = await Ask("heartbeat", new { sessionId = session });
var player = (string)heartbeat["user"]!["id"]!;
using var client = Node("join", backend.Address.ToString(), player, (string)heartbeat["socketConfigs"]!["casinoSocket"]!["key"]!);
// Output lines arrive on another thread; posting them leaves the list to the main thread.
client.OutputDataReceived += (_, line) => MainThread.Post(() => heard.Add(line.Data ?? ""));
client.BeginOutputReadLine();
Expect("the wallet at the beginning", "100000");
backend.Change(player, p => p.Earn(7));
Expect("a changed wallet", "100007");
server.Kill();
client.Kill();

// The script's path is relative, so the program must be started in the folder that holds peer.js.
static Process Node(params string[] arguments) => Process.Start(new ProcessStartInfo("node", ["peer.js", .. arguments]) { RedirectStandardOutput = true })!;

async Task<JsonNode> Ask(string path, object body)
{
    using var http = new HttpClient { BaseAddress = backend.Address };
    return JsonNode.Parse(await (await http.PostAsJsonAsync(path, body)).Content.ReadAsStringAsync())!;
}

void Expect(string what, string text)
{
    for (var patience = Stopwatch.StartNew(); !heard.Exists(line => line.Contains(text)); Thread.Sleep(5))
    {
        if (patience.Elapsed.TotalSeconds > 10) throw new TimeoutException($"Never heard {what}. Heard: {string.Join(" | ", heard)}");
        Loop.RunFrame(0.01);
    }
    heard.Clear();
    Console.WriteLine("Heard " + what);
}
