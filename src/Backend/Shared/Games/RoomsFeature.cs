namespace Duzu.Backend.Games;

/// <summary>Tells clients the ways to a table: the bets that are offered, a friend's code, and a game that was interrupted.</summary>
public sealed class RoomsFeature(GameServer games) : Feature
{
    private const int KeepsChoice = 2;

    public override void Map(Routes routes)
    {
        routes.Read("/user/getPrivateTableInfo", PrivateTable);
        routes.Read("/user/getOldRoomInfo", call => Unfinished(call) ?? (object)JSONNode.Object());
        GameSocket.Map(routes.Endpoints);
    }

    public override long LevelUpCoins => games.Settings.LevelUpCoins;

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        AddBets(call, user);
        user["sslLiveServerAddress"] = call.GameAddress;
        user.AddPart(new ChatLogin { maxChatLengthLimit = games.Settings.LongestChat, mutedPids = games.Talk.MutedBy(call.Pid) });
        user["levelUpCoins"] = LevelUpCoins;
        var patience = user["reconnectParams"] = JSONNode.Object();
        (patience["rd_self_a"], patience["rd_opp_t"]) = (games.Settings.LongestSilence, games.Settings.LongestSilence);
        (patience["rux_self_a"], patience["rux_opp_t"]) = (1, 1);
        user["reRollUnlockLevel"] = games.PowerUps.RerollLevel;
        user.AddPart(new PowerUpsLogin
        {
            showMultirollPowerup = games.PowerUps.Levels.ContainsKey(Powers.MULTIROLL1.Id()),
            rerollPopupCooldown = games.PowerUps.RerollPopupCooldown, powerUpPrice = games.PowerUps.Prices.FirstOrDefault(),
        });
        // Only who asks for re-rolls is offered any: a roll that can be taken back takes longer for everybody.
        var rerolls = user["rrToggle"] = JSONNode.Object();
        (rerolls["pt"], rerolls["reroll_opt_in"]) = (KeepsChoice, true);
    }

    public override void OnLoginAnswer(ApiCall call, JSONNode answer)
    {
        if (games.Talk.BannedUntil(call.Pid) is { } until) (answer["chat_blocked"], answer["chat_blocked_till"]) = (true, until.ToUnixTimeMilliseconds());
        if (Unfinished(call) is { } room) answer["oldRoomInfo"] = Records.ToNode(room);
        // Who has too few coins for it is told that they can join all the same when the lobby asks for the code.
        if (call["privateRoomKey"] is { Length: > 0 } code && games.FindPrivateTable(code, call.Pid) is { } table && call.Player.Coins >= table.Kind.Bet)
            answer["roomInfo"] = Records.ToNode(Describe(call, table));
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer) => answer["quickSuggest"] = games.Settings.QuickSuggest;

    public override void OnReceipt(ApiCall call, JSONNode receipt) => AddBets(call, receipt);

    private void AddBets(ApiCall call, JSONNode answer)
    {
        var bets = JSONNode.Object();
        bets["newBets"] = Records.ToNode(games.Offer.Bets.ToDictionary(rule => rule.Key,
            rule => rule.Value.ToDictionary(type => type.Key, type => WithSecondPrize(type.Key, type.Value))));
        answer["duzuBets"] = bets;
        answer["liveServerAddress"] = call.GameAddress;
        answer["gameServerMapping"] = JSONNode.Array();
    }

    private double[][] WithSecondPrize(int type, double[][] rows) =>
        games.SecondPrizeOf((GameType)type) is { } second ? [.. rows.Select(row => (double[])[.. row, second])] : rows;

    private PrivateTableInfoResponse PrivateTable(ApiCall call)
    {
        if (games.FindPrivateTable(call["code"], call.Pid) is not { } table) return new();
        var answer = Describe(call, table);
        answer.creatorId = table.HostPid;
        return answer;
    }

    /// <summary>The game that the player still has a seat in; null when there is none.</summary>
    private PrivateTableInfoResponse? Unfinished(ApiCall call) =>
        games.FindUnfinishedGame(call.Pid) is { } table ? Describe(call, table) : null;

    private static PrivateTableInfoResponse Describe(ApiCall call, GameTable table) => new()
    {
        roomId = table.Id, betAmount = table.Kind.Bet, ruleType = (int)table.Kind.Rule, gameType = (int)table.Kind.Type,
        inviteLiveServerAddress = call.GameAddress, canLowerPrivateBet = table.Kind.IsPrivate,
    };
}
