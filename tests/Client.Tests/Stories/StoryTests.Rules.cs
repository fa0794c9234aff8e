namespace Duzu.Tests;

// What must hold, whatever has happened.
public sealed partial class StoryTests
{
    private const long Bet = 100, Countdown = 3000;

    /// <summary>When the tables had heard that the player is in the lobby, or that they don't want to play again, by the tables' clock.</summary>
    private long? goneAt_, refusedAt_;
    private long? saysNoAt_;
    /// <summary>The table whose running game the player has left on purpose.</summary>
    private string left_ = "";
    private long bets_;
    private double began_;

    private void Break(string rule)
    {
        Tell($"to be read is: {string.Join(" | ", Texts)}");
        Assert.Fail(rule);
    }

    private void Want() => goneAt_ = refusedAt_ = saysNoAt_ = null;
    private void SayNo() => saysNoAt_ = wire.Time.MillisecondsNow;

    /// <summary>Whoever hears the table after a no has a line over which the table has heard the no.</summary>
    private string Hear(string text)
    {
        var now = wire.Time.MillisecondsNow;
        if (saysNoAt_ + 2 * wire.Delay + 100 < now) refusedAt_ ??= now + 2 * wire.Delay;
        return text;
    }

    private void CheckBets()
    {
        var bets = Count("reason LIKE 'bet %'");
        if (bets == bets_) return;
        bets_ = bets;
        var now = wire.Time.MillisecondsNow;
        if (Match.Game is { } game && game.RoomId == left_) Break("Who has left a game is put back into it");
        if (now - Beat > goneAt_) Break("Who is in the lobby pays for a game");
        if (now - Beat - Countdown > refusedAt_) Break("Who has said no pays for the game");
    }

    private void CheckRules()
    {
        CheckTable();
        GoHome();
        CheckPurse();
        PlayAnotherGame();
        if (complaints_.All.TryPeek(out var complaint)) Break("The back end complains: " + complaint);
        if (Engine.Log.Failures > 0) Break("The game has logged a failure");
    }

    private void CheckTable()
    {
        Tell("a minute with a good line");
        wire.Mend();
        PlayFor(60);
        TryAgain();
        if (Match.IsReconnecting()) Break($"The game reconnects for ever over a line that takes {wire.Delay} ms");
        wire.Delay = 50;
        PlayFor(15);
        string? difference = null;
        if (!Comes(30, () => (difference = FindDifference()) == null)) Break(difference!);
        CheckWaits();
    }

    /// <summary>After a long silence the game asks whether to go on.</summary>
    private void TryAgain()
    {
        if (!Reads("BTN_RETRY") || Ways.FirstOrDefault(way => way.Object.Name == "PrimaryButton") is not { } way) return;
        Press(way);
        PlayFor(20);
    }

    private void CheckPurse()
    {
        var pid = Player.Pid;
        // Bets that a back end gives back as it starts are seen with the next receipt.
        if (hasRestarted_) FetchReceipt();
        var owned = Service<PlayerStore>().Find(pid)!;
        var written = 5000 + backend.Database.Query("SELECT coalesce(sum(coins), 0) FROM ledger WHERE pid = $pid", row => row.GetInt64(0), ("$pid", pid))[0];
        if (owned.Coins != written) Break($"The purse has {owned.Coins} coins, the ledger {written}");
        if (!Comes(10, () => Player.Coins == Service<PlayerStore>().Find(pid)!.Coins))
            Break($"The player sees {Player.Coins} coins and has {Service<PlayerStore>().Find(pid)!.Coins}, the last by {LastEntries(pid)}");
    }

    private string LastEntries(string pid) => string.Join(", ", backend.Database.Query("SELECT reason, coins FROM ledger WHERE pid = $pid ORDER BY rowid DESC LIMIT 5",
        row => $"{row.GetString(0)}: {row.GetInt64(1)}", ("$pid", pid)));

    /// <summary>What the table says of itself, and the client doesn't hear.</summary>
    private ReinitializeAckPacket? Ask()
    {
        ReinitializeAckPacket? answer = null;
        var before = wire.Retell;
        wire.Retell = text =>
        {
            if (answer != null || GameInMessagesFactory.Decode(text) is not ReinitializeAckPacket state) return before(text);
            answer = state;
            return GameInMessagesFactory.Encode(new HeartBeatPacket());
        };
        Match.SendPacket(new ReinitializePacket(), -1);
        Comes(1, () => answer != null);
        wire.Retell = before;
        return answer;
    }

    private string? FindDifference()
    {
        var seat = backend.Games.FindTableOf(Player.Pid);
        if (Match.Game is not { } game)
        {
            if (Match.IsJoiningRoom()) return "The player looks for a table for ever";
            // Whoever has left a running game is played for, and then waited for until the others are home, too.
            return seat != null && backend.Database.Query("SELECT 1 FROM openBets WHERE room LIKE $table || '-%'", _ => true, ("$table", seat.Id)).Count == 0
                ? "The player is in the lobby, and a table waits for them" : null;
        }
        if (game.IsOfflineGame) return null;
        if (Match.IsReconnecting()) return "The game reconnects for ever";
        if (Ask() is not { } table) return game.IsGameOver && ResultPopups.IsShown ? null : "The player stands at a table that doesn't know them";
        var (shown, real) = (game.RoomState, (RoomState)table.State);
        if (seat != null && game.IsPrivate() && game.HostPid != seat.HostPid) return $"The host is {seat.HostPid}, the player sees {game.HostPid}";
        if (!game.IsActive() && real != RoomState.ACTIVE) return null;
        if (shown != real) return $"The table is {real}, the player sees {shown}";
        if (game.InstanceId != table.InstanceId) return $"The table plays {table.InstanceId}, the player sees {game.InstanceId}";
        var (seen, there) = (Describe(game.SeatedPlayers.Select(player => (player.Index, player.Pid, player.PawnPos.AsEnumerable()))),
            Describe(table.PlayerInfoMap!.Values.Where(player => player.index >= 0).Select(player => (player.index, player.pid, player.pawnIndexes.AsEnumerable()))));
        if (seen != there) return $"The table has {there}, the player sees {seen}";
        return game.CurrentIndex == table.CurrentIndex ? null : $"It's the turn of seat {table.CurrentIndex}, the player sees {game.CurrentIndex}";
    }

    private static string Describe(IEnumerable<(int Seat, string Pid, IEnumerable<KeyValuePair<int, int>> Pawns)> players) =>
        string.Join(" ", players.OrderBy(player => player.Seat)
            .Select(player => $"{player.Seat}:{player.Pid}:{string.Join(',', player.Pawns.OrderBy(pawn => pawn.Key).Select(pawn => pawn.Value))}"));

    /// <summary>All offers of another game are over by now, unless a host is there to begin, or has gone on a dead line within the last minute.</summary>
    private void CheckWaits()
    {
        if (Reads("WAITING_FOR_RESPONSE")) Break("The player waits for an answer that nobody gives");
        bool IsHost(Companion other) => !other.IsHome && other.Client.Game is { } table && table.RoomId == Match.Game?.RoomId && table.AmIHost();
        if (!Comes(60, () => !Reads("HOST_AWAITED") || companions_.Exists(IsHost))) Break("The player waits for a host who isn't there");
    }

    /// <summary>By buttons alone: those that lead on, and else the menu.</summary>
    private void GoHome()
    {
        if (InLobby && Match.Game == null) return;
        Tell("goes home");
        string[] best = ["LobbyBtn", "LobbyButton", "declineButton", "LeaveButton", "PrimaryButton", "SecondaryButton", "ContinueButton", "CloseButton", "StartButton"];
        for (var tries = 0; !(InLobby && Match.Game == null); tries++)
        {
            if (tries == 40) Break("No button leads home");
            if (Ways.OrderBy(way => Array.IndexOf(best, way.Object.Name) is >= 0 and var place ? place : best.Length).FirstOrDefault() is { } way) Press(way);
            else if (tries % 3 == 2) play.Press(Key.Escape);
            Comes(1.5, () => InLobby && Match.Game == null);
        }
    }

    private void PlayAnotherGame()
    {
        Tell("plays another game");
        PutLine();
        Comes(3, () => !PopupController.Instance.IsAnyPopupActive());
        Want();
        Match.TryRoomJoin(RuleType.RUSH, GameType.TYPE_1v1, Bet, ConstantsDuzu.GameColorOrder[0]);
        if (!Comes(40, Match.IsActive)) Break("No other game begins");
        var rolls = 0;
        void Count(InGamePacket packet) => rolls += packet is DiceRollAckPacket roll && roll.Index == Match.MyIndex ? 1 : 0;
        Match.Processed.Add(Count);
        // The computer may leave time for only one.
        PlayFor(90, () => rolls > 1 || Game.IsGameOver);
        Match.Processed.Remove(Count);
        if (rolls == 0 || Game.GetMyPlayer() is { AutoPlay: true }) Break("In another game the player can't play");
    }
}
