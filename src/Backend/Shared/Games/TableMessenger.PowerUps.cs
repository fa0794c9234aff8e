/*
 * Puts power-up data into what players are told: counts and prices for their records, hints and
 * lessons for turn messages, and the dice that somebody chooses from. AddPowerUps and AddHint only
 * fill in a record or packet that is being completed, while the Send methods send messages of
 * their own. OfferFor serves both the offer itself and the state that a returning player gets, so
 * that both show the same dice.
 */
namespace Duzu.Backend.Games;

// What power-ups cost, who has used one, and the dice that somebody chooses from.
public sealed partial class TableMessenger
{
    private void AddPowerUps(PlayerInfo record, LocalGamePlayer player)
    {
        var perks = table.PerksOf(player.Pid);
        record.PowerupLevels = table.PowerUps.Levels.ToDictionary(power => power.Key, power => new PowerupLevel { levelUnlock = $"{power.Value}" });
        (record.powerupCount, record.powerupPrice, record.NextPowerupPrice) = (player.PowerupCount, table.PriceOf(player), table.PriceOf(player, 1));
        record.freePowerupPerkClaimed = perks.HasGift;
        record.Boosters = perks.Boosters.ToDictionary(type => type, _ => true);
    }

    /// <summary>
    /// Only the player whose turn comes next gets a highlighted power-up. A hint taken from the
    /// table goes first; without one the table's recommendation stands in, with NONE as its reason.
    /// For everybody else both are NONE.
    /// </summary>
    private void AddHint(LocalGamePlayer player, TurnAckPacket packet)
    {
        var hint = packet.NextIndex == player.Index ? table.TakeHint(player) : null;
        (packet.HighlightId, packet.HighlightNudge) =
            ((hint?.Power ?? (packet.NextIndex == player.Index ? table.Recommend(player) : Powers.NONE)).Id(), hint?.Why
                ?? PowerUpNudge.NONE);
        (packet.PawnNudge, packet.ContextualFtue) = (null, null);
        // The two fields above are cleared before this return because the same packet is completed
        // for one recipient after another: a nudge meant for one must not reach the next.
        if (hint == null) return;
        packet.PawnNudge = NudgeOf(player, hint);
        if (table.LessonOf(player) is var teaches && teaches != default)
            packet.ContextualFtue = new()
            {
                IsFtue = teaches.IsLesson, WithTrayOpen = teaches.OpensTray, PlayerPawnId = [.. hint.Pawns],
                OpponentPawnId = hint.Rival is { } rival ? [rival.PawnId] : [],
            };
    }

    /// <summary>The pawn that draws the eye for a hint: a rival's that could be captured, or an own one that could go home.</summary>
    private PowerupPawnNudgeData? NudgeOf(LocalGamePlayer player, PowerUpAdvice hint) =>
        (hint.Rival ?? (hint.Why == PowerUpNudge.POWER_UP_HOME ? new(player.Index, hint.Pawns[0]) : null)) is not { } pawn ? null
            : new()
            {
                Emotion = hint.Rival != null ? "sk" : Room.IsInDanger(player, pawn.PawnId) ? "sc" : "hp", PlayerIndex = pawn.UserIndex,
                PawnId = pawn.PawnId,
            };

    /// <summary>
    /// Dice are grouped by value because two power-ups can show the same number, which would be a
    /// duplicate key. Two dice that both show 4 become one entry "4" with two ids; a 2 and a 5
    /// become two entries. Without offered dice the result is empty.
    /// </summary>
    private static Dictionary<string, string[]> OfferFor(LocalGamePlayer player) =>
        player.OfferedDice.GroupBy(die => die.Value).ToDictionary(value => $"{value.Key}", value => value.Select(die => die.Key.Id()).ToArray());

    /// <summary>Shows two dice to the player who chooses from them, or none when they couldn't be bought. The others only see that somebody chooses.</summary>
    public void SendOfferedDice(LocalGamePlayer player)
    {
        var offer = new OfferedDice
        {
            Index = player.Index, PowerupCount = player.PowerupCount, PowerupPrice = table.PriceOf(player), NextPowerupPrice = table.PriceOf(player, 1),
            Cash = table.PersonOf(player).Cash,
            Dice = OfferFor(player),
        };
        // This goes out even when no dice are offered, since it also brings the count, prices and
        // cash up to date.
        Send(Room, player, Answer(offer));
        if (player.OfferedDice.Count > 0) BroadcastMessage(Room, Answer(new() { Index = player.Index }), except: player);
    }

    private static InGameFeatureAckPacket Answer(OfferedDice offer) => new() { FeatureKey = OfferedDice.FeatureKey, FeatureData = Records.ToNode(offer) };

    /// <summary>Tells prices that have changed between rolls.</summary>
    public void SendPrices(LocalGamePlayer player)
    {
        var person = table.PersonOf(player);
        Send(Room, player, new ActFeaturePacket
        {
            Pid = player.Pid, AmountInHand = person.Coins, Gems = person.Cash, PowerUpPrice = table.PriceOf(player),
            NextPowerUpPrice = table.PriceOf(player, 1),
        });
    }

    public void SendPreferences(LocalGamePlayer player, bool wantsRerolls) =>
        Send(Room, player, new PlayerGamePrefUpdateAck { Preference = new() { RRE = wantsRerolls } });
}
