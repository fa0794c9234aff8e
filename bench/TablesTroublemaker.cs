/*
 * Stirs up a back end by doing random things as a player until Run is cancelled. Each round Act
 * drops dead windows, perhaps opens another, picks one and draws one of 18 equally likely numbers,
 * which lead to anything from joining a table to TalkNonsense and Call. Windows, account and last
 * game belong to one instance and its single loop; the room ids are shared by all instances, so
 * that they can try each other's tables.
 */
using System.Collections.Concurrent;
using System.Net.WebSockets;
using Duzu.Backend.Tests;

/// <summary>One account that does anything at any moment, in up to three windows at once.</summary>
public sealed class TablesTroublemaker(Func<string> address, Random random)
{
    private const int MostWindows = 3;
    /// <summary>Tables that somebody has sat at, for anybody to try.</summary>
    private static readonly ConcurrentQueue<string> rooms_ = [];

    private readonly List<TablesPlayer> windows_ = [];
    /// <summary>
    /// The latest account to enter; its token lets the next window come back as the same player.
    /// </summary>
    private TablesPlayer? me_;
    /// <summary>
    /// Kept after the game is over or left, so that coming back to it can still be tried.
    /// </summary>
    private Game? lastGame_;

    public long Sent { get; private set; }

    public async Task Run(CancellationToken end)
    {
        while (!end.IsCancellationRequested)
        {
            try { await Act(); }
            // The back end may be dead at the moment.
            catch (Exception exception) when (exception is HttpRequestException or WebSocketException or IOException)
            {
                // Without the token, so that cancelling can't throw here: the loop's condition
                // notices it, and the windows are still cut.
                await Task.Delay(50, CancellationToken.None);
            }
            if (random.Next(3) == 0) await Task.Delay(random.Next(300), CancellationToken.None);
        }
        foreach (var window in windows_) window.Cut();
    }

    private async Task Act()
    {
        windows_.RemoveAll(window => !window.IsConnected);
        // With no window one is always opened, with one or two in a tenth of the rounds, with
        // three never.
        if (windows_.Count == 0 || windows_.Count < MostWindows && random.Next(10) == 0)
        {
            // Who has lost everything comes as somebody new one day.
            me_ = await TablesPlayer.Enter(address(), random.Next(40) == 0 ? null : me_, random.Next(5) == 0 ? 1000 : 20);
            windows_.Add(me_);
        }
        var window = windows_[random.Next(windows_.Count)];
        var client = window.Client;
        if (client.Game is { } game && game != lastGame_)
        {
            lastGame_ = game;
            rooms_.Enqueue(game.RoomId);
            if (rooms_.Count > 20) rooms_.TryDequeue(out _);
        }
        Sent++;
        switch (random.Next(18))
        {
            case 0: window.Cut(); break;
            case 1: client.Join(Rule, GameType.TYPE_1v1, TablesFuzz.SmallBet); break;
            case 2: client.Join(Rule, random.Next(2) == 0 ? GameType.TYPE_4p : GameType.TYPE_2v2, TablesFuzz.Bet); break;
            case 3: client.Join(Rule, GameType.TYPE_2v2, TablesFuzz.Bet, partner: TeamPartnerType.FRIENDS); break;
            case 4: client.OpenPrivateTable(Rule, (GameType)random.Next(1, 5), TablesFuzz.Bet); break;
            case 5 or 6:
                // Works on a copy, because other instances may change the queue between the check
                // of its length and the pick.
                if (rooms_.ToArray() is { Length: > 0 } rooms)
                    client.Join(Rule, GameType.TYPE_PRIVATE, TablesFuzz.Bet, rooms[random.Next(rooms.Length)]); break;
            case 7 or 8: if (lastGame_ != null) client.ComeBack(lastGame_); break;
            case 9: if (client.Game != null) client.Leave(); break;
            case 10: client.Say(new RematchRequestPacket(client.Game?.RoomId ?? "", 0)); break;
            case 11: client.Say(random.Next(3) > 0 ? new RematchAcceptPacket() : new RematchDeclinePacket()); break;
            case 12 or 13: client.Say(new GameStartActionPacket(false, random.Next(4))); break;
            case 14: client.Say(new PlayerKickPacket(client.Game?.SeatedPlayers.LastOrDefault()?.Pid ?? "")); break;
            case 15: client.IsIdle = !client.IsIdle; break;
            case 16: await Call(client.Pid); break;
            default: await TalkNonsense(window); break;
        }
    }

    private RuleType Rule => random.Next(3) switch { 0 => RuleType.CLASSIC, 1 => RuleType.BOLT, _ => RuleType.RUSH };

    private async Task TalkNonsense(TablesPlayer window)
    {
        var nonsense = new Nonsense(random, window.Client.Pid, lastGame_?.RoomId ?? "", lastGame_?.SessionKey ?? "");
        // A few words, or a flood.
        for (var left = random.Next(10) == 0 ? 5000 : random.Next(30); left > 0; left--)
        {
            // Send swallows socket errors, so a window cut during a flood doesn't stop the loop,
            // and Sent counts attempts rather than deliveries.
            await window.Send(nonsense.Next());
            Sent++;
        }
    }

    private async Task Call(string pid)
    {
        string[] paths =
        [
            "/receipt/get", "/user/grantDailyBonus", "/user/getUserExtendedInfo", "/user/getOldRoomInfo", "/user/getPrivateTableInfo",
            "/user/changePlayerProfile", "/user/deleteAccount", "/user/revokeDeleteAccount",
        ];
        // Empty, negative, too large for 64 bits, a control character with half a surrogate pair,
        // very long, and two ordinary values.
        string[] values = ["", "-1", "99999999999999999999", "\u0001\ud800", new('x', 3000), "ADA", pid];
        // me_ is set, because Act has opened a window before. An error status throws
        // HttpRequestException in Ask, which Run catches like a dead back end.
        await TablesPlayer.Ask(address(), paths[random.Next(paths.Length)], ("pid", pid), ("access_token", me_!.Token),
            (new[] { "code", "snAvatarName", "snAvatarId", "country" }[random.Next(4)], values[random.Next(values.Length)]));
    }
}
