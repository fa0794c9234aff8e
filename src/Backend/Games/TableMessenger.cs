/*
 * Finishes messages for each recipient in Complete, which chooses by message id what to add:
 * timers, prices, the rematch offer or details of persons. One node can serve several recipients
 * in turn, so whatever is personal must be set anew or removed for each of them. The state
 * messages RA, RK and RIA get a whole picture of the table, put together by AddTable, RoomInfo and
 * People. AnnounceDice and the guide come last, since they work on what is already in the node.
 */
using Duzu.Backend.Players;
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu.Backend.Games;

/// <summary>Tells a table's people what happens. To what the rooms say it adds what only a server knows: time, money, persons.</summary>
public sealed partial class TableMessenger(GameTable table) : LocalGameplayMessenger(table.Deliver)
{
    private BaseSimulationRoom Room => table.Room;

    public JSONNode Start() => Start(Room);

    protected override void OnRanked(BaseSimulationRoom room)
    {
        foreach (var pid in table.SettleRanks()) TellOfSettled(pid);
    }

    protected override void Complete(BaseSimulationRoom room, LocalGamePlayer player, string id, JSONNode mp)
    {
        AddFeatures(player, id, mp);
        switch (id)
        {
            case "RA" or "RK" or "RIA":
                if (id == "RK") mp[RESULT] = true;
                if (replaced_ != null) mp[REPLACED_WITH_BOT] = replaced_;
                AddTable(player, mp);
                mp[TIMER] = TimeOfTurn(table.TurnTimeLeft);
                // Has to come before AnnounceDice, which in state messages writes into the
                // NEXT_DICE_META that is created here.
                AddOfferedDice(player, mp);
                break;
            case "BC":
                mp[INSTANCE_ID] = table.Instance;
                mp[ROOM_INFO] = RoomInfo(player);
                // Keyed by seat index, whereas AddTable keys the same nodes by pid.
                mp[PLAYER_INFO] = People(player => player.Index.ToString());
                mp[TIMER] = TimeOfTurn(room.RuleConfig.DiceTimer);
                AddIntro(player, mp);
                break;
            case "DRA" or "PPA":
                // After a throw, a negative NEXT_INDEX means that a pawn has still to be moved, so
                // the move timer runs. With 0 or more somebody throws next and the dice timer
                // applies. In a tutorial TimeOfTurn makes both 0.
                mp[TIMER] = TimeOfTurn(id == "DRA" && mp[NEXT_INDEX].Int < 0 ? room.RuleConfig.MoveTimer : room.RuleConfig.DiceTimer);
                if (id == "PPA") mp[EXPILICIT_TIMEOUT] = table.IsTimeOut;
                else AddPrices(mp);
                AddHint(player, mp);
                break;
            case "SRA": mp[TIMER] = room.RuleConfig.MoveTimer; break;
            case "GE":
                // AddPrices goes by the USER_ID in the message, not by the recipient, and adds
                // nothing for a bot.
                AddPrices(mp);
                mp[INSTANCE_ID] = table.Instance;
                AddRematch(mp);
                mp[GAMES_COMPLETED] = table.PersonOf(player).Profile["gamesPlayed"];
                // All get the same message, one after the other.
                mp.Remove(RECOVER_COIN_META);
                if (!player.IsABot) table.TellOfLoss(player.Pid, mp);
                break;
            // The details are those of the player named by USER_ID, who has to be known to the
            // room, and not those of the recipient.
            case "RE": AddPerson(mp, table.PersonOf(room.GetPlayerById(mp[USER_ID].Text)!)); break;
            case "RU" when mp[PACKET_TYPE].Int == 8 && table.State == RoomState.REMATCH: mp[REMATCH_STATUS] = (int)RematchStatus.ACCEPT; break;
            case "RU" when mp[PACKET_TYPE].Int == 9 && table.Kind.IsPrivate: mp[CREATOR_PID] = table.HostPid; break;
        }
        AnnounceDice(player, id, mp);
        table.Guide?.Complete(player, id, mp);
    }

    /// <summary>Who learns the game has all the time they want.</summary>
    private long TimeOfTurn(long time) => table.Kind.IsTutorial ? 0 : time;

    private void AddTable(LocalGamePlayer player, JSONNode mp)
    {
        var kind = table.Kind;
        mp[INSTANCE_ID] = table.Instance;
        mp[SESSION_KEY] = table.KeyOf(player);
        // Whoever has a seat at a private table that plays again waits as at a new one.
        mp[ROOM_STATE] = (int)(table.State == RoomState.REMATCH && (table.Kind.IsPrivate || table.Called == player.Pid) && player.Index >= 0 ? RoomState.WAITING_FOR_PLAYERS : table.State);
        mp[GAME_TYPE] = (int)kind.Type;
        if (kind.HasCode) mp[PRIVATE_KEY] = table.Code;
        if (kind.WithFriend) mp[TEAM_PARTNER_TYPE] = (int)TeamPartnerType.FRIENDS;
        if (kind.IsPrivate)
        {
            mp[PRIVATE_GAME_TYPE] = (int)kind.Mode;
            mp[CREATOR_PID] = table.HostPid;
        }
        mp[BET_AMOUNT] = kind.Bet;
        // Whoever comes back to the result can still ask.
        if (table.State == RoomState.WAITING_FOR_REMATCH) AddRematch(mp);
        mp[GIFT_PRICE_LIST] = JSONNode.Array(table.Settings.Gifts.Select(gift => GiftPrice(gift.Key, gift.Value)));
        mp[ROOM_INFO] = RoomInfo(player);
        mp[REROLL_CONF] = Rerolls(Room.RerollConf);
        var rewards = mp[REWARDS_INFO] = JSONNode.Object();
        foreach (var (rank, coins) in table.Prizes.ByRank) rewards[rank.ToString()] = coins;
        var heartbeat = mp[HB_DATA] = JSONNode.Object();
        heartbeat[HB_INTERVAL] = 4500;
        heartbeat[SELF_MISSED_HB_THRESHOLD] = 3;
        heartbeat[OPPONENT_MISSED_HB_THRESHOLD] = 3;
        mp[GEMS] = table.PersonOf(player).Cash;
        mp[PLAYER_INFO] = People(player => player.Pid);
        // Takes the last record that has a rank, so that a newcomer learns of the latest one
        // listed. Ranks 1, 2, 0 in that order give the record of rank 2.
        if (Room.RankVector.FindLast(record => record.Rank > 0) is { } last) mp[WIN_META] = GetWinMeta(Room, last.UserId, last.Index, last.Rank);
    }

    private void AddRematch(JSONNode mp)
    {
        // Read once, so that flag and timer agree. With less than a second left there is no offer:
        // 999 gives false, though the timer still says 999, while 1000 gives true if the table
        // offers a rematch.
        var left = table.RematchTimeLeft;
        (mp[IS_REMATCH], mp[REMATCH_TIMER]) = (left >= 1000 && table.OffersRematch, left);
    }

    private static JSONNode GiftPrice(string gift, ItemPrice price)
    {
        var node = JSONNode.Object();
        node["giftId"] = gift;
        // Whatever isn't cash goes out as coin, also a currency that nobody has heard of.
        node["costType"] = price.purchaseWith == "cash" ? "cash" : "coin";
        node["price"] = price.amount;
        return node;
    }

    private JSONNode RoomInfo(LocalGamePlayer player)
    {
        var info = JSONNode.Object();
        info["wa"] = table.Prizes.First;
        info["dr"] = Room.RuleConfig.DiceTimer;
        info["pt"] = Room.RuleConfig.MoveTimer;
        info["px"] = info["hx"] = table.PawnXp;
        info["bxm"] = table.PerksOf(player.Pid).XpFactor;
        // The same XP for each rank that has a prize: two ranks and a PawnXp of 5 give 5, 5.
        info["wx"] = JSONNode.Array(table.Prizes.ByRank.Select(_ => (JSONNode)table.PawnXp));
        return info;
    }

    /// <summary>The seated players, and those who have finished and left their seat, or are asked to play again.</summary>
    private JSONNode People(Func<LocalGamePlayer, string> key)
    {
        var people = JSONNode.Object();
        foreach (var player in Room.State.SeatedPlayers)
        {
            var node = people[key(player)] = GetPlayerInfo(Room, player);
            AddPerson(node, player);
            node["autoplay"] = player.AutoPlay;
            node["captures"] = player.NumberOfPawnsKilled;
            if (!player.IsABot && !table.Kind.IsTutorial) AddPowerUps(node, player);
            // Only the player who has thrown and must now move a pawn gets past this line. A
            // client that comes back can then show the die and the pawns to choose from.
            if (Room.State.GetCurrentActiveUser() != player || Room.State.GameStateEnum != GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION) continue;
            node["dice"] = new[] { player.PrevDiceRollValue };
            node["highlight"] = GetHighlights(Room, player);
        }
        foreach (var record in Room.RankVector)
        {
            if (record.Rank < 1 || Room.GetPlayerById(record.UserId) is not { Index: < 0 } player) continue;
            var node = people[player.Pid] = GetPlayerInfo(Room, player);
            AddPerson(node, player);
            // The seat comes from the record, since the player's own index is negative by now.
            // That is also why the node is keyed by pid, whatever key was asked for.
            node["index"] = record.Index;
            node["state"] = UserGameState.INACTIVE;
            node["rank"] = record.Rank;
        }
        // Outside a rematch the list is complete here. In one, people whom the room has no player
        // for are added too, through a player that CreateNewPlayer makes from their pid and name.
        if (table.State != RoomState.REMATCH) return people;
        // Whoever hasn't answered yet may still take a seat.
        foreach (var player in table.People)
            if (Room.GetPlayerById(player.Pid) == null) AddPerson(people[player.Pid] = GetPlayerInfo(Room, Room.CreateNewPlayer(player.Pid, player.Name)), player);
        return people;
    }

    /// <summary>
    /// Fills one player's node inside PLAYER_INFO; the other overload writes into the message
    /// itself, mostly under packet constants.
    /// </summary>
    private void AddPerson(JSONNode node, LocalGamePlayer player)
    {
        var person = table.PersonOf(player);
        node["avt"] = node["snavt"] = person.Avatar;
        node["ctr"] = person.Country;
        node["level"] = person.Level;
        node["cashInHand"] = person.Coins;
        node["gems"] = person.Cash;
        node["profileMeta"] = person.Profile;
        node["lastRecievedGift"] = table.LastGiftOf(player);
        if (table.Board is { } board) node[ASSET_OVERRIDES] = board;
        // Without looks the league, the quest assets and the coloured names are left out
        // altogether.
        if (person.Looks is not { } looks) return;
        node["league"] = looks.League;
        (node["questAssetUsed"], node["questAssetUsedLevel"]) = (Records.ToNode(looks.Used), Records.ToNode(looks.Levels));
        (node["nameInGold"], node[NAME_IN_DIAMOND]) = (looks.Name == "gold", looks.Name == "diamond");
    }

    private static void AddPerson(JSONNode mp, Person person)
    {
        mp[AVATAR] = mp[SN_AVATAR_ID] = person.Avatar;
        mp[LEVEL] = person.Level;
        mp[COUNTRY] = person.Country;
        mp[CASH_IN_HAND] = person.Coins;
        mp[PROFILE_META] = person.Profile;
        if (person.Looks is not { } looks) return;
        // Capitalised here, while the nodes in PLAYER_INFO have it as league.
        mp["League"] = looks.League;
        (mp[QUEST_ASSET_USED], mp[QUEST_ASSET_USED_LEVEL]) = (Records.ToNode(looks.Used), Records.ToNode(looks.Levels));
        (mp[NAME_IN_GOLD], mp[NAME_IN_DIAMOND]) = (looks.Name == "gold", looks.Name == "diamond");
    }
}
