/*
 * Tests the link between a real socket and a table: joining by code, an oversized message, and
 * coming back. Enter makes a user over HTTP and connects a Person to the address it was given. A
 * Person joins a ClientWebSocket to a ScriptedClient: what the client says goes out on the socket,
 * and Read passes what arrives to the client and then to a channel. The test awaits packets from
 * that channel with Next, so it runs in real time and not on a test clock.
 */
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Duzu.Backend.Tests;

/// <summary>The way through a real socket: everything else about tables is tested without one.</summary>
public sealed class GameSocketTests : RunningBackend
{
    private sealed class Person(string pid, string token, string receipt)
    {
        private readonly Channel<InGamePacket> heard_ = Channel.CreateUnbounded<InGamePacket>();
        private ClientWebSocket socket_ = new();

        public string Token => token;
        public ScriptedClient Client { get; private set; } = null!;
        public Task<WebSocketCloseStatus?> Reading { get; private set; } = Task.FromResult<WebSocketCloseStatus?>(null);

        public async Task Connect(string address)
        {
            // A ClientWebSocket can connect only once, so each link gets a new one, and a new
            // ScriptedClient with it. The channel stays the same across links.
            socket_ = new();
            socket_.Options.AddSubProtocol("nodejs1");
            await socket_.ConnectAsync(new(address), default);
            // Has to exist before Read starts, which hands it every message. The last argument
            // drops the client's turns, so nobody rolls or moves here.
            Client = new(pid, receipt, text => _ = Say(text), _ => { });
            Reading = Read();
        }

        public Task Say(string text) => socket_.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, default);
        public void Cut() => socket_.Abort();

        private async Task<WebSocketCloseStatus?> Read()
        {
            var buffer = new byte[1 << 16];
            while (true)
            {
                // Each part is taken for a whole message, so a message has to fit into the buffer.
                var part = await socket_.ReceiveAsync(buffer, default);
                if (part.CloseStatus != null) return part.CloseStatus;
                Client.Hear(Encoding.UTF8.GetString(buffer, 0, part.Count));
                heard_.Writer.TryWrite(Client.Heard[^1]);
            }
        }

        /// <summary>
        /// Packets of other types are taken out and lost, so calls must follow the order of
        /// arrival. The 20 seconds cover the whole call, after which it throws.
        /// </summary>
        public async Task<T> Next<T>() where T : InGamePacket
        {
            using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(20));
            while (true)
                if (await heard_.Reader.ReadAsync(patience.Token) is T packet) return packet;
        }
    }

    private async Task<Person> Enter()
    {
        var user = (await Post("/user/new_v2")).Payload["user"];
        var person = new Person(user["pid"].Text, user["access_token"].Text, user["rcpt"].Text);
        await person.Connect(user["liveServerAddress"].Text);
        return person;
    }

    [Fact]
    public async Task People_find_a_friends_table_lose_the_link_and_come_back()
    {
        var (host, friend) = (await Enter(), await Enter());
        host.Client.OpenPrivateTable(RuleType.BOLT, GameType.TYPE_PRIVATE, 500);
        var room = await host.Next<RoomJoinAckPacket>();

        var (_, table) = await Post("/user/getPrivateTableInfo", ("pid", friend.Client.Pid), ("access_token", friend.Token), ("code", room.PrivateKey));
        Assert.Equal((room.RoomId, 500, 3, 4), (table["roomId"].Text, table["betAmount"].Int, table["ruleType"].Int, table["gameType"].Int));
        Assert.Equal("", (await Post("/user/getPrivateTableInfo", ("pid", friend.Client.Pid), ("access_token", friend.Token), ("code", "AAAAAAA"))).Payload["roomId"].Text);
        friend.Client.Join(RuleType.BOLT, GameType.TYPE_PRIVATE, 500, table["roomId"].Text);
        await friend.Next<RoomJoinAckPacket>();
        Assert.Equal(friend.Client.Pid, (await host.Next<RoomJoinUpdatePacket>()).Pid);

        // Too long a message ends the link it came on, and nothing else.
        var game = friend.Client.Game!;
        await friend.Say(new string(' ', 20_000));
        Assert.Equal(WebSocketCloseStatus.MessageTooBig, await friend.Reading);
        await friend.Connect(table["inviteLiveServerAddress"].Text);
        friend.Client.ComeBack(game);
        Assert.True((await friend.Next<ReconnectAckPacket>()).Success);
        friend.Client.Say(new SocialMessagePacket("hello", false, "", room.RoomId));
        Assert.EndsWith(":hello", (await host.Next<SocialInPacket>()).messages[0]);
        host.Cut();
    }
}
