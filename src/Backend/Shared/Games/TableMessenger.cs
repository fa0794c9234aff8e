/*
 * Completes each packet for the player who is about to get it, with what the table knows beyond
 * the room's rules: timers, prizes, money, profiles and the rematch. Complete is the entry: it
 * picks the additions by packet type, then adds game state, dice values and features, and lets the
 * guide of the table have the last word. Everything is read from the table at that moment, so a
 * packet shows the state at the time of sending. Much of it depends on the recipient, so values
 * must be set anew for each one.
 */
namespace Duzu.Backend.Games;

/// <summary>Tells a table's people what happens. To what the rooms say it adds what only a server knows: time, money, persons.</summary>
public sealed partial class TableMessenger(GameTable table) : LocalGameplayMessenger(table.Deliver)
{
    private BaseSimulationRoom Room => table.Room;

    /// <summary>
    /// Here player is the recipient, who needn't be the one the packet is about: for rolls, ends
    /// and newcomers that person is looked up by the packet's own Pid.
    /// </summary>
    protected override void Complete(BaseSimulationRoom room, LocalGamePlayer player, InGamePacket packet)
    {
        // Only the first matching case runs. The checks after the switch stand apart because a
        // packet can be of several of these kinds: a RoomJoinAckPacket gets its table data here
        // and its announced dice below.
        switch (packet)
        {
            case RoomJoinAckPacket state: AddTable(player, state); break;
            case ReinitializeAckPacket state:
                state.State = (int)table.State;
                state.RerollConf = room.RerollConf;
                break;
            case BootCollectPacket start:
                start.RInfo = PrizesFor(player);
                (start.gamePlayerToken, start.MatchCount) = (TokenOf(player), table.GamesPlayed);
                AddIntro(player, start);
                break;
            case TurnAckPacket turn: AddToTurn(player, turn); break;
            case SelfRollAckPacket held: held.Timer = room.GetGameRule().MoveTimer; break;
            case GameEndPacket end: AddToEnd(player, end); break;
            // The newcomer must be in the room before this message is sent, as they are looked up
            // there.
            case RoomJoinUpdatePacket newcomer: AddPerson(newcomer, table.PersonOf(room.GetPlayerById(newcomer.Pid)!)); break;
            case JoinTablePacket seated when table.State == RoomState.REMATCH: seated.RematchStat = (int)RematchStatus.ACCEPT; break;
            case UserLeavePacket left when table.Kind.IsPrivate: left.NewHostPid = table.HostPid; break;
        }
        if (packet is GameStatePacket game)
        {
            game.InstanceId = table.Instance;
            // The start of a game keys people by seat, such as "2", and the other states by player
            // id.
            game.PlayerInfoMap = People(packet is BootCollectPacket ? seated => $"{seated.Index}" : seated => seated.Pid);
            // A game that starts has the whole time for its first roll; other states tell what is
            // left of the running turn.
            game.Timer = TimeOfTurn(packet is BootCollectPacket ? room.GetGameRule().DiceTimer : table.TurnTimeLeft);
        }
        if (packet is NextDicePacket next) AnnounceDice(player, next);
        AddFeatures(player.Pid, packet);
        // The guide comes last, so it sees the packet with everything above filled in and can
        // still change it.
        table.Guide?.Complete(player, packet, news => Tell(player.Pid, news));
    }

    /// <summary>The time that a turn lasts for the players: 0 in the tutorial, where there is no limit.</summary>
    private long TimeOfTurn(long time) => table.Kind.IsTutorial ? 0 : time;

    private string TokenOf(LocalGamePlayer player) => $"{table.Instance}-{player.Index}";

    /// <summary>
    /// Describes the table to somebody who joins or returns. The state told may differ from the
    /// table's own, and the end of the method goes by the told one.
    /// </summary>
    private void AddTable(LocalGamePlayer player, RoomJoinAckPacket packet)
    {
        var kind = table.Kind;
        if (packet is ReconnectAckPacket back) back.Success = true;
        packet.SessionKey = table.KeyOf(player);
        // Whoever has a seat at a private table that plays again waits as at a new one.
        packet.State = (int)(table.State == RoomState.REMATCH && (kind.IsPrivate || table.Called == player.Pid) && player.Index >= 0
            ? RoomState.WAITING_FOR_PLAYERS
            : table.State);
        packet.GameType = (int)kind.Type;
        if (kind.HasCode) packet.PrivateKey = table.Code;
        if (kind.WithFriend) packet.TeamPartnerType = (int)TeamPartnerType.FRIENDS;
        if (kind.IsPrivate) (packet.PrivateGameType, packet.hostPid) = ((int)kind.Mode, table.HostPid);
        packet.BetAmount = kind.Bet;
        // Whoever comes back to the result can still ask.
        if (table.State == RoomState.WAITING_FOR_REMATCH) (packet.IsRematchAvailable, packet.RematchTimer) = OfferRematch();
        packet.GiftPriceList = [.. table.GiftPrices.Select(gift => new GiftPriceInfo
        {
            GiftId = gift.Key, CostType = gift.Value.purchaseWith == "cash" ? "cash" : "coin", Cost = gift.Value.amount,
        })];
        packet.RoomInfo = PrizesFor(player);
        packet.RerollConf = Room.RerollConf;
        // The first prize is worked out for this recipient; the lower ranks have the same coins
        // for everybody.
        packet.RewardsByRank = table.Prizes.ByRank.ToDictionary(prize => $"{prize.Rank}", prize => prize.Rank == 1 ? table.FirstPrizeOf(player) : prize.Coins);
        packet.Heartbeat = new() { Interval = table.Settings.Heartbeat, Self = 3, Opponent = 3 };
        packet.DisableSimulation = !AnnouncesDice;
        packet.PlayerCurrency = (int)table.PersonOf(player).Cash;
        (packet.gamePlayerToken, packet.matchCount) = (TokenOf(player), table.GamesPlayed);
        // Dice that were offered but not chosen from yet are still open, so a returning player is
        // told of the power-up that they belong to.
        if (player.OfferedDice.Count > 0) packet.StoredPowerup = Powers.MULTIROLL1.Id();
        // Whoever is told to wait for players gets no earlier result, even if the table itself is
        // in a rematch.
        if (packet.State == (int)RoomState.WAITING_FOR_PLAYERS) return;
        // The result may belong to another room than the current one; only then are its teams sent
        // as well. The last ranked record in the vector is the one shown, and records with rank 0
        // or less are passed over.
        var told = table.ResultRoom;
        if (told != Room) packet.Teams = [.. told.State.TeamMap.Values];
        if (told.RankVector.FindLast(record => record.Rank > 0) is { } last) packet.LastWin = GetWinMeta(told, last.UserId, last.Index, last.Rank);
    }

    /// <summary>
    /// An offer needs at least a full second: with 1500 ms left it is (true, 1500), with 999 ms it
    /// is (false, 0).
    /// </summary>
    private (bool IsOffered, long Milliseconds) OfferRematch() =>
        table.RematchTimeLeft is var left && left >= 1000 && table.OffersRematch ? (true, left) : (false, 0);

    private void AddToTurn(LocalGamePlayer player, TurnAckPacket packet)
    {
        // A roll without a next player, NextIndex below 0, means that the roller must now move a
        // pawn, so the time for moves applies. After anything else somebody rolls, and the time
        // for dice applies.
        packet.Timer = TimeOfTurn(packet is DiceRollAckPacket { NextIndex: < 0 } ? Room.GetGameRule().MoveTimer : Room.GetGameRule().DiceTimer);
        packet.Counter = packet is DiceRollAckPacket ? rolls_ : moves_;
        if (packet is PawnMoveAckPacket move) (move.InstanceId, move.ExplicitTimeout) = (table.Instance, table.IsTimeOut);
        // These are the roller's figures, whoever the recipient is. Bots have none.
        if (packet is DiceRollAckPacket roll && Room.GetPlayerById(roll.Pid) is { IsABot: false } roller)
        {
            (roll.PowerupCount, roll.PowerupPrice, roll.NextPowerupPrice) = (roller.PowerupCount, table.PriceOf(roller), table.PriceOf(roller, 1));
            roll.PlayerCurrency = (int)table.PersonOf(roller).Cash;
        }
        if (packet.Win != null) packet.Win = WinFor(player, packet.Win);
        AddHint(player, packet);
    }

    /// <summary>
    /// The power-up figures are those of the player whom the packet names, while completed games,
    /// win data and the loss are the recipient's own.
    /// </summary>
    private void AddToEnd(LocalGamePlayer player, GameEndPacket packet)
    {
        packet.InstanceId = table.Instance;
        if (Room.GetPlayerById(packet.Pid) is { IsABot: false } last) (packet.PowerupCount, packet.PowerupPrice) = (last.PowerupCount, table.PriceOf(last));
        (packet.IsRematchAvailable, packet.RematchTimer) = OfferRematch();
        packet.GamesCompleted = table.PersonOf(player).Profile.gamesPlayed;
        packet.WinMeta = WinFor(player, packet.WinMeta);
        // TellOfLoss writes into this object, and only the part about recovering coins is passed
        // on.
        var exit = new GameExitData();
        table.TellOfLoss(player.Pid, exit);
        (packet.recoverCoinMeta, packet.VantorActionResult) = (exit.recoverCoinMeta, null);
    }

    /// <summary>
    /// WinXp has one entry for each prize rank, all with the same value: three prizes and 5 XP give
    /// 5, 5, 5.
    /// </summary>
    private RoomInfo PrizesFor(LocalGamePlayer player) => new()
    {
        WinAmount = table.FirstPrizeOf(player), DiceRollTimer = Room.GetGameRule().DiceTimer, PawnTimer = Room.GetGameRule().MoveTimer,
        PawnXp = table.PawnXpOf(player.Pid), HomeXp = table.PawnXpOf(player.Pid),
        BoosterXpFactor = table.PerksOf(player.Pid).BoosterXpFactor, WinXp = [.. table.Prizes.ByRank.Select(_ => table.PawnXpOf(player.Pid))],
    };

    /// <summary>The seated players, and those who have finished and left their seat, or are asked to play again.</summary>
    private StringToPlayerInfoDictionary People(Func<LocalGamePlayer, string> key)
    {
        var people = new StringToPlayerInfoDictionary();
        foreach (var player in Room.State.SeatedPlayers)
        {
            var record = people[key(player)] = InfoOf(player);
            record.autoplay = player.AutoPlay;
            if (!player.IsABot && !table.Kind.IsTutorial) AddPowerUps(record, player);
            // The die and the pawns that can move are given just for the player who has rolled and
            // must now move, so that a returning device can go on from there.
            if (Room.State.GetCurrentActiveUser() != player || Room.State.GameStateEnum != GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION) continue;
            (record.Dice, record.PawnHighlight) = ([player.PrevDiceRollValue], Room.GeneratePawnHighlightMeta(player));
        }
        foreach (var result in Room.RankVector)
        {
            // Players who still have a seat were added above. The others have a negative Index, so
            // they are keyed by their id, and their former seat is taken from the result.
            if (result.Rank < 1 || Room.GetPlayerById(result.UserId) is not { Index: < 0 } player) continue;
            var record = people[player.Pid] = InfoOf(player);
            (record.index, record.state, record.rank) = (result.Index, UserGameState.INACTIVE, result.Rank);
        }
        if (table.State != RoomState.REMATCH) return people;
        // Whoever hasn't answered yet may still take a seat.
        foreach (var player in table.People)
            if (Room.GetPlayerById(player.Pid) == null) people[player.Pid] = InfoOf(Room.CreateNewPlayer(player.Pid, player.Name));
        return people;
    }

    private PlayerInfo InfoOf(LocalGamePlayer player)
    {
        var (record, person) = (Describe(Room, player), table.PersonOf(player));
        record.avatar = record.snavt = person.Avatar;
        record.PicUrlID = person.Picture;
        (record.ctr, record.level, record.cashInHand, record.gems) = (person.Country, person.Level, person.Coins, person.Cash);
        record.profileMeta = person.Profile;
        record.Captures = player.NumberOfPawnsKilled;
        record.lastRecievedGift = table.LastGiftOf(player);
        record.gamePrefServerPacket = new() { RRE = table.WantsRerolls(player) };
        record.assetOverrides = table.Board;
        // Without looks the league, quest assets and name colours keep what Describe gave them.
        if (person.Looks is not { } looks) return record;
        record.league = looks.League;
        (record.questAssetUsed, record.questAssetUsedLevel) = (looks.Used, looks.Levels);
        (record.nameInGold, record.nameInDiamond) = (looks.Name == "gold", looks.Name == "diamond");
        return record;
    }

    /// <summary>
    /// Does for a newcomer's packet what InfoOf does for a record, under other field names: a
    /// change to how looks are told belongs in both.
    /// </summary>
    private static void AddPerson(RoomJoinUpdatePacket packet, Person person)
    {
        packet.Avatar = packet.SnAvt = person.Avatar;
        packet.PicUrlID = person.Picture;
        (packet.Level, packet.Country, packet.Coins, packet.profileMeta) = (person.Level, person.Country, person.Coins, person.Profile);
        if (person.Looks is not { } looks) return;
        packet.League = looks.League;
        (packet.questAssetUsed, packet.questAssetUsedLevel) = (looks.Used, looks.Levels);
        (packet.NameInGold, packet.NameInDiamond) = (looks.Name == "gold", looks.Name == "diamond");
    }
}
