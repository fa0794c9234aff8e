/*
 * Builds the messages that come from the table and not from the rules of a room, such as
 * countdowns, chat, gifts, profiles and the talk about a rematch. A method fills a node, often
 * begun with Start or About, and hands it with a short id to Send, for one player, for somebody's
 * listeners or for all the table's people. The overrides change who hears of a join when the same
 * table plays again. SendReplaced works through the field replaced_, which Complete copies into
 * the state messages.
 */
using Duzu.Backend.Inventory;
using Duzu.Backend.Players;
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu.Backend.Games;

// What no room says, but the table itself.
public sealed partial class TableMessenger
{
    /// <summary>
    /// Not null only while SendReplaced sends its states; Complete puts it into RA, RK and RIA
    /// messages.
    /// </summary>
    private JSONNode? replaced_;

    /// <summary>
    /// Made once and shared by whoever reads it, so anything written into this node would stay
    /// there for later uses.
    /// </summary>
    internal static JSONNode NotBack { get; } = Flag(RESULT, false);

    private static JSONNode Flag(string name, bool value)
    {
        var mp = JSONNode.Object();
        mp[name] = value;
        return mp;
    }

    public void SendState(LocalGamePlayer player, string id) => SendWholeState(Room, player, id);

    // For another game at the same table whoever has played the last one doesn't join anew. All who are still there learn who
    // takes a seat and who goes, also those who haven't answered yet.

    protected override IEnumerable<LocalGamePlayer> GetListeners(BaseSimulationRoom room) => table.State == RoomState.REMATCH ? table.People : base.GetListeners(room);

    /// <summary>
    /// Whoever plays again is already at the table, so only new players get the acknowledgement.
    /// </summary>
    public override void SendRoomJoinAck(BaseSimulationRoom room, LocalGamePlayer player)
    {
        if (!table.PlaysAgain(player)) base.SendRoomJoinAck(room, player);
    }

    public override void BroadcastRoomJoinUpdate(BaseSimulationRoom room, LocalGamePlayer player)
    {
        if (!table.PlaysAgain(player)) base.BroadcastRoomJoinUpdate(room, player);
    }

    /// <summary>
    /// A new player is left out here, as the join acknowledgement goes to them. Whoever plays again
    /// gets no acknowledgement, so nobody is excepted and they learn of their own seat from this
    /// message.
    /// </summary>
    public override void BroadcastJoinTableUpdateMessage(BaseSimulationRoom room, LocalGamePlayer player) =>
        Broadcast(room, "RU", GetJoinTable(room, player), except: table.PlaysAgain(player) ? null : player);

    public void SendCountdown(long time)
    {
        var mp = Start();
        mp[PACKET_TYPE] = 13;
        mp[INSTANCE_ID] = table.Instance;
        mp[TIMER] = time;
        if (table.Board is { } board) mp[ASSET_OVERRIDES] = board;
        SendToAll("RU", mp);
    }

    /// <summary>Too few players for a start.</summary>
    public void SendStartRefused(LocalGamePlayer player)
    {
        var mp = Start();
        mp[PACKET_TYPE] = 33;
        mp[CAN_START] = false;
        Send(Room, player, "RU", mp);
    }

    public void SendAutoPlay(LocalGamePlayer player)
    {
        var mp = About(player);
        mp[INSTANCE_ID] = table.Instance;
        mp[AUTOPLAY] = player.AutoPlay;
        SendToAll("AP", mp);
    }

    public void SendReplaced(string pid, LocalGamePlayer by)
    {
        // The field has to be set before the first state goes out and emptied after the last.
        // Otherwise later states, such as one for a player who comes back, would report the same
        // replacement again.
        replaced_ = JSONNode.Object();
        replaced_["prevPid"] = pid;
        replaced_["newId"] = by.Pid;
        // A copy, so that the loop still holds if sending changes who is at the table.
        foreach (var player in table.People.ToArray()) SendState(player, "RIA");
        replaced_ = null;
    }

    public void SendReplacementOffer(LocalGamePlayer partner, long time)
    {
        var mp = About(partner);
        mp[REPLACE_BOT_TIMER] = time;
        Send(Room, partner, "RTWB", mp);
    }

    /// <summary>The line begins with who says it.</summary>
    public void SendChat(LocalGamePlayer player, string text, IEnumerable<LocalGamePlayer> listeners)
    {
        // One line goes out as an array of one: pid 7, name Ann and text hi give 7_Ann:hi. The
        // second array holds the flag for that line.
        var mp = Start();
        mp[SOCIAL_MESSAGES] = new[] { $"{player.Pid}_{player.Name}:{text}" };
        mp[ARE_FAST_MESSAGES] = JSONNode.Array([false]);
        foreach (var listener in listeners) Send(Room, listener, "SO", mp);
    }

    /// <param name="toPid">Empty for everybody else.</param>
    /// <param name="isSeen">By others than the giver.</param>
    public void SendGift(LocalGamePlayer from, Player account, string gift, string toPid, bool isSeen)
    {
        // A gift that isn't seen is reported to the giver alone, and one that is seen to whoever
        // ListenersTo names for the giver.
        var mp = Start();
        mp[USER_ID] = from.Pid;
        mp[NEXT_INDEX] = toPid;
        mp[REWARD_ID] = gift;
        mp[CASH_IN_HAND] = account.Coins;
        mp[GEMS] = account.Cash;
        if (isSeen) SendToListeners(from, "PG", mp);
        else Send(Room, from, "PG", mp);
    }

    public void SendPurse(LocalGamePlayer player, Player account)
    {
        var mp = About(player);
        (mp[AMOUNT], mp[GEMS]) = (account.Coins, account.Cash);
        Send(Room, player, "PA", mp);
    }

    public void SendLooks(LocalGamePlayer player, Looks looks)
    {
        var mp = About(player);
        (mp[PID], mp[QUEST_ASSET_USED], mp[QUEST_ASSET_USED_LEVEL]) = (player.Pid, Records.ToNode(looks.Used), Records.ToNode(looks.Levels));
        SendToAll("EAU", mp);
    }

    public void SendLikes(string pid, int count)
    {
        var mp = Start();
        mp["PD"] = pid;
        var likes = JSONNode.Object();
        likes["CNT"] = count;
        mp["LK"] = likes;
        SendToAll("RSU", mp);
    }

    public void SendProfile(LocalGamePlayer reader, LocalGamePlayer player, Player? account)
    {
        // USER_ID and INDEX are those of the player who is looked at, though the message goes to
        // the reader. Without an account the counts are all 0, but the level still comes from
        // PersonOf.
        var mp = About(player);
        mp[GAMES_WON] = account?.GamesWon ?? 0;
        mp[GAMES_PLAYED] = account?.GamesPlayed ?? 0;
        mp[USER_XP] = account?.Xp ?? 0;
        mp[TOTAL_EARNING] = account?.Earnings ?? 0;
        mp[PAWNS_CAPTURED] = account?.Captures ?? 0;
        foreach (var (key, type) in new[] { (ONE_V_ONE_WIN, GameType.TYPE_1v1), (TWO_V_TWO_WIN, GameType.TYPE_2v2), (FOUR_P_WIN, GameType.TYPE_4p) }) mp[key] = account?.Games.won.GetValueOrDefault((int)type) ?? 0;
        mp[LEVEL] = table.PersonOf(player).Level;
        Send(Room, reader, "VP", mp);
    }

    public void SendLevelUp(LevelUp levelUp)
    {
        // The room may not know the player who has risen; then nothing is sent.
        if (Room.GetPlayerById(levelUp.Pid) is not { } player) return;
        var mp = JSONNode.Object();
        mp[USER_XP] = levelUp.Xp;
        mp[LEVEL] = levelUp.Level;
        mp["LC"] = levelUp.Coins;
        mp["NLB"] = table.Settings.LevelUpCoins;
        Send(Room, player, "LU", mp);
    }

    public void SendNoRematch(LocalGamePlayer player)
    {
        var mp = JSONNode.Object();
        mp[FLOWID] = "rematchNotAvailable";
        Send(Room, player, "FK", mp);
    }

    public void SendRematchBegins(IEnumerable<LocalGamePlayer> players)
    {
        // PID holds a list here, while SendRematchDeclined puts a single pid under the same key.
        var mp = Start();
        mp[INSTANCE_ID] = table.Instance;
        mp[IS_REMATCH] = true;
        mp[TIMER] = table.Settings.RematchTime;
        mp[PID] = players.Select(player => player.Pid).ToArray();
        SendToAll("RMA", mp);
    }

    public void SendRematchRequest(LocalGamePlayer player, Player from)
    {
        var mp = Start();
        mp[FIRST_NAME] = from.Name;
        mp[AVATAR] = from.Avatar;
        mp[BET_AMOUNT] = table.Kind.Bet;
        // Whole seconds here, unlike anywhere else.
        mp[TIMER] = table.RematchTimeLeft / 1000;
        mp[GAME_TYPE] = (int)table.Kind.Type;
        mp[RULE_TYPE] = (int)table.Kind.Rule;
        Send(Room, player, "RMI", mp);
    }

    public void SendRematchDeclined(string pid, string reason)
    {
        var mp = Start();
        mp[PID] = pid;
        mp[FLOWID] = reason;
        SendToAll("RMD", mp);
    }

    /// <summary>
    /// The common beginning of messages about one player. The index is read at the moment of the
    /// call and is negative for somebody without a seat.
    /// </summary>
    private JSONNode About(LocalGamePlayer player)
    {
        var mp = Start();
        mp[USER_ID] = player.Pid;
        mp[INDEX] = player.Index;
        return mp;
    }

    private void SendToListeners(LocalGamePlayer from, string id, JSONNode mp)
    {
        foreach (var player in table.ListenersTo(from.Pid)) Send(Room, player, id, mp);
    }

    /// <summary>Also to those who have no seat at the moment.</summary>
    private void SendToAll(string id, JSONNode mp)
    {
        foreach (var player in table.People.ToArray()) Send(Room, player, id, mp);
    }
}
