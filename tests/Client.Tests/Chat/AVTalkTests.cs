/*
 * Tests talking by voice, from the single line up to the room that friends open in a popup. A
 * Whistle stands in for the microphone and sends a steady tone; a Talker joins a channel with its
 * own line and sound, and measures how much of that tone arrives. Tests change tables, mutes and
 * friendships directly in the backend's services and then wait, because the news reaches the lines
 * over real connections. One test replaces the backend with a bare socket in order to play a
 * connection that has gone silent.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Duzu.Backend.Voice;
using TW;

namespace Duzu.Tests;

public sealed class AVTalkTests : OnlineLobby
{
    /// <summary>
    /// Used both to make the tone and to find it again. A part of 10 ms holds 4.4 of its waves, not
    /// a whole number, so the measured share is only close to 1.
    /// </summary>
    private const float Pitch = 440;

    /// <summary>A microphone that hears a whistle for as long as it's open.</summary>
    private sealed class Whistle : IMicrophone
    {
        private readonly Stopwatch clock_ = new();
        /// <summary>
        /// Samples handed out since the microphone was opened. The tone is reckoned from it, so it
        /// goes on without a jump from one read to the next.
        /// </summary>
        private long read_;

        public bool Open()
        {
            clock_.Restart();
            read_ = 0;
            return true;
        }

        public void Close() => clock_.Reset();

        public int Read(Span<float> samples)
        {
            // Gives only as many samples as real time has brought since the last read. After Close
            // the clock is at 0 while read_ is not, so the count gets negative and is returned as
            // 0.
            var count = (int)Math.Min(samples.Length, (long)(clock_.Elapsed.TotalSeconds * SoundClip.OutputRate) - read_);
            for (var i = 0; i < count; i++) samples[i] = .5f * MathF.Sin(2 * MathF.PI * Pitch * read_++ / SoundClip.OutputRate);
            return Math.Max(0, count);
        }
    }

    /// <summary>
    /// Each has a sound player of its own, so what one person hears can be measured apart from the
    /// others.
    /// </summary>
    private sealed class Talker : IDisposable
    {
        private readonly SoundPlayer sound_ = new();
        public readonly AVTalk Line;
        public readonly string Pid;

        public Talker(string server, string key, string pid)
        {
            Pid = pid;
            // Replacing "http" by "ws" also turns "https" into "wss".
            Line = new(new(server.Replace("http", "ws") + "/voice"), pid, sound_, new Whistle());
            Line.JoinChannel(new("table", new() { ["channelKey"] = key }));
        }

        /// <summary>The whistle's share in the sound of the next half second.</summary>
        public float Hear()
        {
            // One part is a hundredth of a second in stereo, two values for each moment; fifty
            // parts make the half second.
            var (whistle, all, part) = (0f, 0f, new float[SoundClip.OutputRate / 100 * 2]);
            for (var i = 0; i < 50; i++)
            {
                // Sleeps in real time, because the sound comes in over the connection while it is
                // being mixed.
                Thread.Sleep(10);
                sound_.Mixer.Mix(part);
                var (cos, sin) = (0f, 0f);
                for (var at = 0; at < part.Length; at += 2)
                {
                    // Only the first value of each pair is used. As the index counts both, the
                    // angle has π and not 2π.
                    var angle = MathF.PI * Pitch * at / SoundClip.OutputRate;
                    (cos, sin, all) = (cos + part[at] * MathF.Cos(angle), sin + part[at] * MathF.Sin(angle), all + part[at] * part[at]);
                }
                // For a pure tone of amplitude A over N moments the squares add up to about
                // (A·N/2)², and 4 / (2·N) makes that A²·N/2. This is also its energy in "all", so
                // the share becomes 1.
                whistle += 4 * (cos * cos + sin * sin) / part.Length;
            }
            // Next to no energy counts as silence; dividing by it would make a share out of
            // nothing.
            return all < 1 ? 0 : whistle / all;
        }

        public void Dispose()
        {
            // The line plays into the sound and must be closed before it.
            Line.LeaveChannel();
            sound_.Dispose();
        }
    }

    [Fact]
    public void Who_talks_is_heard_at_the_same_table_only_and_by_nobody_who_has_muted_them()
    {
        Talker Join(VoiceChannel channel)
        {
            var pid = Service<PlayerStore>().Create("", 0).Player.Pid;
            return new(backend.Address, channel.Admit(pid), pid);
        }
        var (table, other) = (Service<VoiceChannels>().Open(), Service<VoiceChannels>().Open());
        using var whistler = Join(table);
        using var friend = Join(table);
        using var deaf = Join(table);
        using var stranger = Join(other);
        // This mute is kept by the backend and set before anybody talks; the one further down is
        // made by the listener's own line.
        Service<TableTalk>().Mute(deaf.Pid, whistler.Pid, true);
        Await(() => friend.Line.IsThere(whistler.Pid) && deaf.Line.IsThere(whistler.Pid));

        // Not before the microphone is open.
        Assert.Equal(0, friend.Hear());
        Assert.True(whistler.Line.OpenMicrophone());
        Await(() => friend.Line.IsMicrophoneOpen(whistler.Pid) && friend.Line.LevelOf(whistler.Pid) > .5f);
        Assert.InRange(friend.Hear(), .7f, 1.1f);
        Assert.Equal((0, 0), (deaf.Hear(), stranger.Hear()));
        friend.Line.Mute(whistler.Pid);
        // Thrown away: sound that was already under way may still be heard in this half second,
        // and only the next one has to be silent.
        friend.Hear();
        Assert.Equal(0, friend.Hear());
        friend.Line.UnMute(whistler.Pid);

        whistler.Line.CloseMicrophone();
        Await(() => !friend.Line.IsMicrophoneOpen(whistler.Pid) && friend.Line.LevelOf(whistler.Pid) == 0);

        // Whoever leaves the table is off the line, and the key is worth nothing any more.
        table.Dismiss(whistler.Pid);
        Await(() => !friend.Line.IsThere(whistler.Pid));
        // Opens the microphone once more after the dismissal; three seconds later there still
        // mustn't be anything to hear.
        whistler.Line.OpenMicrophone();
        stage.Advance(3);
        friend.Hear();
        Assert.Equal(0, friend.Hear());
    }

    [Fact]
    public void However_many_lines_a_player_opens_they_have_one()
    {
        var (channels, ended) = (Service<VoiceChannels>(), 0);
        var table = channels.Open();
        var key = table.Admit(Player.Pid);
        // Each new line with the same key ends the one before it, so 600 entries end 599 and leave
        // one person inside.
        for (var i = 0; i < 600; i++) Assert.NotNull(channels.Enter(key, new((_, _) => { }, () => ended++)));
        Assert.Equal((599, Player.Pid), (ended, Assert.Single(table.People)));
        // As many accounts do no harm either.
        for (var i = 0; i < 300; i++) _ = channels.Enter(table.Admit($"{i}"), new((_, _) => { }, () => { }));
        // The 300 further accounts are more than the channel takes; it must stop at its limit.
        Assert.Equal(VoiceChannel.MostInside, table.People.Length);
    }

    [Fact]
    public void Who_is_banned_while_they_talk_reads_that_nobody_hears_them_any_more()
    {
        stage.Microphone = new Whistle();
        // Granted beforehand, so the button opens the microphone without asking for permission
        // first.
        RuntimePermissionController.Instance.SetPermission(RuntimePermission.MICRO_PHONE, true);
        SetServer(backend.Address);
        VoiceRoomController.Instance.OpenRoom(Player.Pid);
        Await(() => OnGameAVManager.Instance.IsConnected);
        play.Tap("MicrophoneButton");
        Await(() => play.Texts.Contains("Friends hear you"));
        SetContent("chatBans", $$"""{ "players": { "{{Player.Pid}}": "2199-01-01" } }""");
        // The ban must reach the open room by itself; nothing is reloaded here.
        Await(() => play.Texts.Contains("Microphone is off"));
        Assert.True(ChatController.IsBanned);
    }

    [Fact]
    public void A_line_whose_way_has_gone_is_opened_anew_though_nobody_tells_its_end()
    {
        // Port 0 lets the system choose a free one.
        using var gone = new TcpListener(IPAddress.Loopback, 0);
        gone.Start();
        // Takes one connection, completes the WebSocket handshake by hand and then says nothing
        // more. The connection stays open, so the client gets no sign of its end.
        async Task<TcpClient> Accept()
        {
            var client = await gone.AcceptTcpClientAsync();
            using var reader = new StreamReader(client.GetStream(), leaveOpen: true);
            var key = "";
            // The header ends with an empty line. "Sec-WebSocket-Key: " has 19 characters, so the
            // key begins at index 19.
            while (await reader.ReadLineAsync() is { Length: > 0 } line)
                if (line.StartsWith("Sec-WebSocket-Key: ", StringComparison.Ordinal)) key = line[19..];
            // The WebSocket protocol asks for the SHA-1 of the key and this fixed text; without
            // the right answer the client would reject the connection.
            var answer = Convert.ToBase64String(SHA1.HashData(Encoding.ASCII.GetBytes(key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11")));
            await client.GetStream().WriteAsync(Encoding.ASCII.GetBytes(
                $"HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: {answer}\r\n\r\n"));
            return client;
        }
        var line = new AVTalk(new($"ws://{gone.LocalEndpoint}/voice"), "me", stage.Sound, new Whistle());
        var first = Accept();
        line.JoinChannel(new("table", new() { ["channelKey"] = "key" }));
        Await(() => line.IsConnected);
        var second = Accept();
        // A second connection while the first is still open shows that the line has noticed the
        // silence itself.
        Await(() => second.IsCompleted);
        line.LeaveChannel();
        first.Result.Dispose();
        second.Result.Dispose();
    }

    [Fact]
    public void Friends_meet_in_a_room_that_nobody_else_finds()
    {
        var (friend, token) = Service<PlayerStore>().Create("", 0);
        // Enters the host's room as the friend and returns the key to its channel. The payload is
        // JSON inside a JSON text and has to be parsed twice.
        string Enter(string host)
        {
            using var http = new HttpClient();
            var form = new FormUrlEncodedContent(new Dictionary<string, string> { ["pid"] = friend.Pid, ["access_token"] = token, ["host"] = host });
            // Run on another thread, because this one blocks on the result and couldn't carry on
            // the awaits.
            var answer = Task.Run(async () => await (await http.PostAsync(backend.Address + "/voice/rooms/enter", form)).Content.ReadAsStringAsync()).Result;
            return JSONNode.Parse(JSONNode.Parse(answer)["payload"].Text)["channelKey"].Text;
        }

        using var talker = new Talker(backend.Address, Enter(friend.Pid), friend.Pid);
        ActionShowPopup.Create(POPUPS.VOICE_ROOM_POPUP).RunAction();
        stage.Advance(3);
        // The friend is in the room already, but as long as the two aren't friends it mustn't be
        // listed.
        Assert.Null(play.Find("Count"));
        backend.Database.Change(() => Service<Backend.Friends.Friendships>().Befriend(Player.Pid, friend.Pid));
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("VOICE_ROOM_ENTER")));
        // Voices don't go by the test's own line.
        SetServer(backend.Address);
        play.Tap(play.Find("Count")!.Parent!.FindDeep("EnterButton")!);
        Await(() => OnGameAVManager.Instance.IsTalking);
        // Each sees the other, as long as they are there.
        bool Sees(int people) => stage.Scenes.FindComponents<VoicePerson>(false).Count(person => person.Object.IsActive) == people;
        Await(() => talker.Line.IsThere(Player.Pid) && Sees(2));
        // Somebody who was muted at a table is heard again by a press on their sign.
        Service<TableTalk>().Mute(Player.Pid, friend.Pid, true);
        // Tells the client of the same mute that the backend holds, so that there is something to
        // take back.
        AbuseController.Instance.OnLogin(Player.Pid, [friend.Pid]);
        OnGameAVManager.Instance.MutePlayer(false, friend.Pid);
        Await(() => Service<TableTalk>().MutedBy(Player.Pid).Count == 0);
        talker.Line.LeaveChannel();
        Await(() => Sees(1));
        // Whoever goes on to something else is heard no more.
        PopupController.Instance.HidePopup(POPUPS.VOICE_ROOM_POPUP);
        Await(() => !OnGameAVManager.Instance.IsTalking);

        // An invitation from then leads to nobody.
        bool IsEmpty()
        {
            var answer = Server.Call<VoiceRooms>("/voice/rooms");
            Await(() => answer.IsCompleted);
            return answer.Result.Payload!.rooms.Count == 0;
        }
        Await(IsEmpty);
        Backend.ServerTime.Ahead = TimeSpan.FromSeconds(10);
        VoiceRoomController.Instance.OpenRoom(friend.Pid);
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("VOICE_ROOM_CLOSED")));
        Assert.False(OnGameAVManager.Instance.IsTalking);
    }
}
