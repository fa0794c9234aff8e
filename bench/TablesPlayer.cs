using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net.WebSockets;
using System.Text;
using Duzu.Backend.Tests;

/// <summary>One scripted player at a real socket, as fast as a quick person.</summary>
public sealed class TablesPlayer
{
    private static readonly HttpClient http_ = new() { Timeout = TimeSpan.FromMinutes(2) };
    private static readonly string roll_ = $$"""{"MI":"{{InGameAction.Id}}","MP":{"PT":{{(int)PlayerAction.DiceRoll}},""";

    private readonly ClientWebSocket socket_ = new();
    private readonly SemaphoreSlim sending_ = new(1);
    private readonly Lock lock_ = new();
    private long rolledAt_;

    private TablesPlayer(string pid, string token, string receipt, int think)
    {
        Token = token;
        Client = new(pid, receipt, text => _ = Send(text), turn => _ = Task.Delay(think).ContinueWith(_ => { lock (lock_) turn(); }));
    }

    public ScriptedClient Client { get; }
    public string Token { get; }
    /// <summary>The failures in reading messages, which the game's own client couldn't have read, either.</summary>
    public static ConcurrentQueue<string> Misunderstood { get; } = [];
    /// <summary>Milliseconds from each roll to its answer.</summary>
    public List<double> Answers { get; } = [];
    public int GamesEnded { get; private set; }
    /// <summary>How many gifts the player has given, as the table has told.</summary>
    public int Gifts { get; private set; }
    /// <summary>What to do at the end of a game.</summary>
    public Action? AtEnd { get; set; }

    /// <summary>The unfinished game that the server has last shown to this window.</summary>
    public string? Seat { get; set; }

    public bool IsConnected => socket_.State == WebSocketState.Open;
    public void Cut() => socket_.Abort();

    /// <param name="known">The player who comes back in another window; null for somebody new.</param>
    /// <param name="think">Milliseconds from the begin of a turn to what the player does.</param>
    public static async Task<TablesPlayer> Enter(string address, TablesPlayer? known = null, int think = 700)
    {
        var answer = await Ask(address, known == null ? "/user/new_v2" : $"/user/{known.Client.Pid}/get_v2", ("access_token", known?.Token ?? ""));
        var user = JSONNode.Parse(answer["payload"].Text)["user"];
        var player = new TablesPlayer(user["pid"].Text, user["access_token"].Text, user["rcpt"].Text, think);
        await player.socket_.ConnectAsync(new(user["liveServerAddress"].Text), default);
        _ = player.Read();
        return player;
    }

    public static async Task<JSONNode> Ask(string address, string path, params (string Key, string Value)[] form)
    {
        using var answer = await Send(address, path, form);
        return JSONNode.Parse(await answer.Content.ReadAsStringAsync());
    }

    /// <summary>Only waits until all of the answer is there: to read thousands would take the back end's processors.</summary>
    public static async Task Wait(string address, string path, params (string Key, string Value)[] form)
    {
        using var answer = await Send(address, path, form);
        await answer.Content.CopyToAsync(Stream.Null);
    }

    private static async Task<HttpResponseMessage> Send(string address, string path, (string Key, string Value)[] form)
    {
        var id = form.FirstOrDefault(field => field.Key == "request_id").Value ?? "";
        var question = RequestId.Post(address + path, id,
            form.Where(field => field.Key != "request_id").Select(field => KeyValuePair.Create(field.Key, field.Value)));
        return (await http_.SendAsync(question, HttpCompletionOption.ResponseHeadersRead)).EnsureSuccessStatusCode();
    }

    public async Task Send(string text)
    {
        await sending_.WaitAsync();
        try
        {
            if (text.StartsWith(roll_)) rolledAt_ = Stopwatch.GetTimestamp();
            await socket_.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, default);
        }
        catch (Exception exception) when (exception is WebSocketException or ObjectDisposedException or OperationCanceledException) { }
        finally { sending_.Release(); }
    }

    private async Task Read()
    {
        var buffer = new byte[1 << 16];
        try
        {
            while (true)
            {
                var length = 0;
                ValueWebSocketReceiveResult part;
                do length += (part = await socket_.ReceiveAsync(buffer.AsMemory(length), default)).Count;
                while (!part.EndOfMessage);
                if (part.MessageType == WebSocketMessageType.Close) return;
                var text = Encoding.UTF8.GetString(buffer, 0, length);
                lock (lock_) Hear(text);
            }
        }
        catch (Exception exception) when (exception is WebSocketException or ObjectDisposedException or OperationCanceledException) { }
        catch (Exception exception) { Misunderstood.Enqueue(exception.ToString()); }
    }

    private void Hear(string text)
    {
        var heardAt = Stopwatch.GetTimestamp();
        Client.Hear(text);
        switch (Client.Heard[^1])
        {
            case HeartBeatPacket: Client.Say(new HeartbeatClientAckPacket()); break;
            case DiceRollAckPacket roll when roll.Pid == Client.Pid && rolledAt_ > 0:
                Answers.Add(Stopwatch.GetElapsedTime(rolledAt_, heardAt).TotalMilliseconds);
                rolledAt_ = 0;
                break;
            case ReinitializeAckPacket { State: (int)RoomState.WAITING_FOR_PLAYERS or (int)RoomState.COUNTDOWN or (int)RoomState.ACTIVE } state:
                Seat = state.RoomId;
                break;
            case RoomPlayerGiftPacket gift when gift.FromUserId == Client.Pid: Gifts++; break;
            case GameEndPacket:
                GamesEnded++;
                AtEnd?.Invoke();
                break;
        }
        // Long runs needn't remember every word.
        Client.Heard.Clear();
    }
}
