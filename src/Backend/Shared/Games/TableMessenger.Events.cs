namespace Duzu.Backend.Games;

// What no room says, but the table itself.
public sealed partial class TableMessenger
{
    /// <summary>The bet that the players were told last.</summary>
    private long bet_ = table.Kind.Bet;

    /// <summary>Tells the whole state of the room to a player who comes, or comes back.</summary>
    public void SendState<T>(LocalGamePlayer player) where T : RoomJoinAckPacket, new() => Send(Room, player, Describe(Room, new T(), player));

    /// <summary>Tells the whole state of the room to a client that has lost track of it.</summary>
    public void SendState(LocalGamePlayer player, ReinitializeAckPacket.ReplaceData? replaced = null)
    {
        var packet = new ReinitializeAckPacket { ReplaceInfo = replaced };
        Describe(Room, packet);
        Send(Room, player, packet);
    }

    // For another game at the same table whoever has played the last one doesn't join anew. All who are still there learn who
    // takes a seat and who goes, also those who haven't answered yet.

    protected override IEnumerable<LocalGamePlayer> GetListeners(BaseSimulationRoom room) =>
        table.State == RoomState.REMATCH ? table.People : base.GetListeners(room);

    public override void SendRoomJoinAck(BaseSimulationRoom room, LocalGamePlayer player)
    {
        if (!table.PlaysAgain(player)) SendState<RoomJoinAckPacket>(player);
    }

    public override void BroadcastRoomJoinUpdate(BaseSimulationRoom room, LocalGamePlayer player)
    {
        var packet = new RoomJoinUpdatePacket { Pid = player.Pid, Name = player.Name };
        if (table.Kind.Bet != bet_) packet.BetAmount = bet_ = table.Kind.Bet;
        else if (table.PlaysAgain(player)) return;
        // Players who play again don't get the state of the room, which has the bet.
        BroadcastMessage(room, packet, except: table.PlaysAgain(player) ? null : player);
    }

    /// <summary>Tells everybody a bet that has changed without a newcomer: a player who is seated is announced once more, with the new bet.</summary>
    public void SendBet()
    {
        if (table.Kind.Bet == bet_ || Room.State.Players.Values.FirstOrDefault(player => player.Index >= 0) is not { } seated) return;
        bet_ = table.Kind.Bet;
        SendToAll(new RoomJoinUpdatePacket { Pid = seated.Pid, Name = seated.Name, BetAmount = bet_ });
    }

    public override void BroadcastJoinTableUpdateMessage(BaseSimulationRoom room, LocalGamePlayer player) =>
        BroadcastMessage(room, GetJoinTable(room, player), except: table.PlaysAgain(player) ? null : player);

    /// <summary>Tells the players of the next game of its countdown. Those who haven't agreed to play again aren't told, as they still can.</summary>
    public void SendCountdown(long time, IEnumerable<LocalGamePlayer>? to = null)
    {
        foreach (var player in (to ?? Room.State.Players.Values).ToArray())
            Send(Room, player, new CountdownStartPacket { InstanceId = table.Instance, Timer = time, GameAssetOverrides = table.Board });
    }

    /// <summary>Says that there are too few players for a start.</summary>
    public void SendStartRefused(LocalGamePlayer player) => Send(Room, player, new UserStartPacket());

    public void SendAutoPlay(LocalGamePlayer player) =>
        SendToAll(new AutoplayPacket { InstanceId = table.Instance, Pid = player.Pid, Index = player.Index, Autoplay = player.AutoPlay });

    public void SendReplaced(string pid, LocalGamePlayer by)
    {
        foreach (var player in table.People.ToArray()) SendState(player, new() { PrevPid = pid, NewPid = by.Pid });
    }

    public void SendReplacementOffer(LocalGamePlayer partner, long time) => Send(Room, partner, new ReplaceWithBotMessage { pid = partner.Pid, timer = time });

    /// <summary>Tells a player that they may not write. The login says so, too, but the ban may have begun since.</summary>
    public void SendBanned(LocalGamePlayer player) => Send(Room, player, new CommonPopupPacket
    {
        Popup = JSONNode.Parse("""
            { "PopupName": "chat_ban", "Title": "ERROR_POPUP_TITLE", "Message": "CHAT_BLOCKED_TITLE", "ButtonCount": 1, "PrimaryText": "OKAY_TOKEN",
              "PrimaryButtonStat": "ok", "PrimaryAction": "Hide", "ShouldHideOnAction": true, "CloseButtonVisible": true }
            """),
    });

    /// <summary>Sends a line of chat, which begins with who says it.</summary>
    public void SendChat(LocalGamePlayer player, string text, IEnumerable<LocalGamePlayer> listeners)
    {
        foreach (var listener in listeners)
            Send(Room, listener, new SocialInPacket { messages = [$"{player.Pid}_{player.Name}:{text}"], areFastMsgs = [false] });
    }

    /// <summary>Shows a gift.</summary>
    /// <param name="toPid">The player who gets it; empty when all others do.</param>
    /// <param name="isSeen">Whether others than the giver see it.</param>
    public void SendGift(LocalGamePlayer from, Player account, string gift, string toPid, bool isSeen)
    {
        foreach (var listener in isSeen ? table.ListenersTo(from.Pid) : [from])
            Send(Room, listener, new RoomPlayerGiftPacket
            {
                Pid = from.Pid, FromUserId = from.Pid, ToUserId = toPid, GiftId = gift, CashInGame = account.Coins,
                CashInHand = account.Coins, Gems = account.Cash,
            });
    }

    public void SendPurse(LocalGamePlayer player, Player account) => Send(Room, player, new PurchaseUpdatePacket
    {
        Pid = player.Pid, AmountInHand = account.Coins, Gems = account.Cash,
    });

    public void SendLooks(LocalGamePlayer player, Looks looks) => SendToAll(new EquippedAssetUpdatePacket
    {
        Pid = player.Pid, QuestAssetUsed = looks.Used, Levels = looks.Levels,
    });

    public void SendLikes(string pid, int count) => SendToAll(new GameResultSocialUpdatePacket { Pid = pid, Like = new() { Count = count } });

    public void SendProfile(LocalGamePlayer reader, LocalGamePlayer player, Player? account)
    {
        var won = account?.Games.won ?? [];
        Send(Room, reader, new ProfileGetPacket
        {
            Pid = player.Pid, Index = player.Index, GamesWon = account?.GamesWon ?? 0, GamesPlayed = account?.GamesPlayed ?? 0, Xp = account?.Xp ?? 0,
            TotalEarning = account?.Earnings ?? 0,
            PawnsCaptured = account?.Captures ?? 0, OneV1Win = won.GetValueOrDefault((int)GameType.TYPE_1v1),
            TwoV2Win = won.GetValueOrDefault((int)GameType.TYPE_2v2),
            FourPWin = won.GetValueOrDefault((int)GameType.TYPE_4p), Level = table.PersonOf(player).Level,
        });
    }

    public void SendLevelUp(LevelUp levelUp)
    {
        if (Room.GetPlayerById(levelUp.Pid) is { } player) Send(Room, player, new LevelUpdatePacket
        {
            XP = levelUp.Xp, LE = levelUp.Level, LC = levelUp.Coins, NLB = table.Settings.LevelUpCoins,
        });
    }

    /// <summary>Tells a player that there will be no rematch. The message names no room, so that it ends no game.</summary>
    public void SendNoRematch(LocalGamePlayer player) =>
        table.Deliver(player.Pid, GameInMessagesFactory.Encode(new ForceKickPacket { flowId = ForceKickFlows.REMATCH_NOT_AVAILABLE }));

    public void SendRematchBegins(IEnumerable<LocalGamePlayer> players) =>
        SendToAll(new RematchAckPacket
        {
            InstanceId = table.Instance, IsRematchAvailable = true, Timer = table.Settings.RematchTime,
            Pids = [.. players.Select(player => player.Pid)],
        });

    public void SendRematchRequest(LocalGamePlayer player, Player from) => Send(Room, player, new RematchRequestAckPacket
    {
        Name = from.Name, Avatar = from.Avatar, BetAmount = table.FindBet(player.Pid), Timer = table.RematchTimeLeft / 1000, GType = (int)table.Kind.Type,
        RType = (int)table.Kind.Rule,
    });

    /// <summary>Tells everybody who the host is now.</summary>
    /// <param name="before">The old host, who has left a team to the computer, or is still here and won't play again.</param>
    public void SendNewHost(string before)
    {
        foreach (var player in table.People.ToArray())
            Send(Room, player, new UserLeavePacket { Pid = player.Pid == before ? "" : before, NextIndex = -1 });
    }

    public void SendRematchDeclined(string pid, string reason) => SendToAll(new RematchDeclineAckPacket { Pid = pid, declineSource = reason });

    /// <summary>Tells everybody, also those who have no seat at the moment.</summary>
    private void SendToAll(InGamePacket packet)
    {
        foreach (var player in table.People.ToArray()) Send(Room, player, packet);
    }
}
