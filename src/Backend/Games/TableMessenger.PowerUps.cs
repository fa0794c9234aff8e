using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu.Backend.Games;

// What power-ups cost, who has used one, and the dice that somebody chooses from.
public sealed partial class TableMessenger
{
    private static JSONNode Rerolls(RerollConfig config)
    {
        var node = JSONNode.Object();
        (node["CT"], node["SRT"], node["RST"], node["RV"]) = (config.RerollTimer, config.SimulationRerollTimeOut, config.SimulateRerollThreshold, config.Variant);
        return node;
    }

    private void AddPowerUps(JSONNode node, LocalGamePlayer player)
    {
        var kinds = node["powerups"] = JSONNode.Object();
        foreach (var (id, level) in table.PowerUps.Levels) (kinds[id] = JSONNode.Object())["levelUnlock"] = $"{level}";
        (node["powerupCount"], node["powerupPrice"], node["nextPowerupPrice"]) = (player.PowerupCount, table.PriceOf(player), table.PriceOf(player, 1));
        node["freePowerupPerkClaimed"] = table.PerksOf(player.Pid).HasGift;
        var boosters = node["bActive"] = JSONNode.Object();
        foreach (var type in table.PerksOf(player.Pid).Boosters) boosters[$"{type}"] = true;
    }

    /// <summary>What whoever threw has left, and pays for the next one.</summary>
    private void AddPrices(JSONNode mp)
    {
        if (Room.GetPlayerById(mp[USER_ID].Text) is not { IsABot: false } player) return;
        (mp[POWERUP_COUNT], mp[POWERUP_PRICE], mp[NEXT_POWERUP_PRICE]) = (player.PowerupCount, table.PriceOf(player), table.PriceOf(player, 1));
        mp[GEMS] = table.PersonOf(player).Cash;
    }

    private void AddHint(LocalGamePlayer player, JSONNode mp)
    {
        var hint = mp[NEXT_INDEX].Int == player.Index ? table.TakeHint(player) : null;
        (mp[POWERUP_HIGHLIGHT_ID], mp[POWERUP_HIGHLIGHT_ID_NUDGE]) = ((hint?.Power ?? Powers.NONE).Id(), (int)(hint?.Why ?? PowerUpNudge.NONE));
        if (hint == null) return;
        AddNudge(player, hint, mp);
        if (table.LessonOf(player) is var teaches && teaches == default) return;
        var lesson = mp[POWERUP_CONTEXTUAL_FTUE] = JSONNode.Object();
        (lesson["pf"], lesson["to"], lesson["pp"]) = (teaches.IsLesson, teaches.OpensTray, hint.Pawns.ToArray());
        if (hint.Rival is { } rival) (lesson["oi"], lesson["op"]) = (rival.UserIndex, new[] { rival.PawnId });
    }

    /// <summary>The pawn that it is about draws the eye: a rival's that could be captured, or an own one that could go home.</summary>
    private void AddNudge(LocalGamePlayer player, PowerUpAdvice hint, JSONNode mp)
    {
        if ((hint.Rival ?? (hint.Why == PowerUpNudge.POWER_UP_HOME ? new(player.Index, hint.Pawns[0]) : null)) is not { } pawn) return;
        var nudge = mp[POWERUP_PAWN_NUDGE] = JSONNode.Object();
        (nudge["em"], nudge["pidx"], nudge["p"]) = (hint.Rival != null ? "sk" : Room.IsInDanger(player, pawn.PawnId) ? "sc" : "hp", pawn.UserIndex, pawn.PawnId);
    }

    /// <summary>Only whoever chooses from them sees them.</summary>
    private static void AddOfferedDice(LocalGamePlayer player, JSONNode mp)
    {
        var dice = mp[NEXT_DICE_META] = JSONNode.Object();
        foreach (var (power, value) in player.OfferedDice) dice[$"{value}"] = new[] { power.Id() };
        if (player.OfferedDice.Count > 0) mp[POWERUP_ID] = Powers.MULTIROLL1.Id();
    }

    /// <summary>Without dice it says that there was nothing to buy. The others only see that somebody chooses.</summary>
    public void SendOfferedDice(LocalGamePlayer player)
    {
        var mp = About(player);
        AddPrices(mp);
        AddOfferedDice(player, mp);
        Send(Room, player, "PSA", mp);
        if (player.OfferedDice.Count > 0) Broadcast(Room, "PSA", About(player), except: player);
    }

    /// <summary>They have changed between throws.</summary>
    public void SendPrices(LocalGamePlayer player)
    {
        var mp = About(player);
        AddPrices(mp);
        mp[AMOUNT] = table.PersonOf(player).Coins;
        Send(Room, player, "FAA", mp);
    }

    public void SendPreferences(LocalGamePlayer player, bool wantsRerolls)
    {
        var mp = Start();
        (mp[PLAYER_GAME_PREF] = JSONNode.Object())[REROLL_ENABLE] = wantsRerolls;
        Send(Room, player, "PGPA", mp);
    }
}
