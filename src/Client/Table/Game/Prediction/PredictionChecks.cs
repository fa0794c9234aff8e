/*
 * Compares a packet that the server sent with the one that the device has shown in its place,
 * field by field. Each public method hands a lazy sequence of differences to IsCorrect, which asks
 * it for one name at most. The comparisons send their statistics as they run, so their order
 * decides what is counted and which name is reported. Rolls and moves share OutcomeDifferences for
 * pawns, captures and scores. The class keeps no results between calls; it reads the controller
 * for the game's id, the rule and the details of a report.
 */
namespace Duzu;

/// <summary>
/// Checks whether the server's answer says what has been shown already. A check ends at the first difference, which is counted, and reported with both answers.
/// </summary>
public sealed class PredictionChecks(GameController controller)
{
    private string Instance => controller.getCurrentGameInstanceId();

    public bool WasSelfRollAckCorrect(SelfRollAckPacket received, SelfRollAckPacket shown) => IsCorrect(Differences(received, shown), received, shown);
    public bool WasDiceRollSimulationCorrect(DiceRollAckPacket received, DiceRollAckPacket shown) => IsCorrect(Differences(received, shown), received, shown);
    public bool WasPawnMoveSimulationCorrect(PawnMoveAckPacket received, PawnMoveAckPacket shown) => IsCorrect(Differences(received, shown), received, shown);

    /// <summary>
    /// The sequence must stay lazy: turned into a list first, it would run the comparisons after
    /// the first difference too, and count those as well.
    /// </summary>
    private bool IsCorrect(IEnumerable<string> differences, InGamePacket received, InGamePacket shown)
    {
        if (differences.FirstOrDefault() is not { } first) return true;
        // The report takes the shown packet before the received one, the reverse of the parameter
        // order here.
        ApplicationController.ReportFailure(first, Describe(shown), Describe(received), ExtraInfoForMissmatchLog(received).ToString(), Instance);
        return false;
    }

    /// <summary>A message as a text, without what only the server knows; pawns as "(seat_pawn)".</summary>
    private static string Describe(InGamePacket packet)
    {
        var text = JSONNode.Parse(Records.WriteTyped<object>(packet));
        string[] brought = [nameof(WinMeta.ChestSlot), nameof(WinMeta.ChestCount), nameof(WinMeta.ChestType), nameof(WinMeta.Chest),
            nameof(WinMeta.PiggyUserContribution), nameof(WinMeta.PiggyGameContribution)];
        foreach (var key in brought)
        {
            text[nameof(TurnAckPacket.Win)].Remove(key);
            text[nameof(TurnAckPacket.WinMeta)].Remove(key);
        }
        // For a held roll the highlights are written anew in a short form: value 6 with pawns 1
        // and 2 of seat 0 becomes "(0_1)-(0_2)" under the key 6.
        if (packet is not SelfRollAckPacket held) return text.ToString();
        text.Remove(nameof(held.PawnHighlight));
        var pawns = text["pawnhighlight"] = JSONNode.Object();
        foreach (var (value, those) in held.PawnHighlight) pawns[$"{value}"] = string.Join('-', those.Select(pawn => $"({pawn.UserIndex}_{pawn.PawnId})"));
        return text.ToString();
    }

    private JSONNode ExtraInfoForMissmatchLog(InGamePacket received)
    {
        var extra = JSONNode.Object();
        // Without a player of one's own the positions are an empty text, so that the report still
        // goes out.
        extra["PawnPos"] = string.Join(',', controller.GetMyPlayer()?.PawnPos.Select(pawn => pawn.Value) ?? []);
        extra["MyIndex"] = $"{controller.MyIndex}";
        extra["PacketType"] = received.GetType().Name;
        extra["Counters"] = $"{controller.DiceProcessCounter}_{controller.DicePacketCounter}_{controller.PawnPacketCounter}_{controller.PawnProcessCounter}";
        return extra;
    }

    private IEnumerable<string> Differences(SelfRollAckPacket received, SelfRollAckPacket shown)
    {
        // Both packets are looked up by the received die. That is fair to the shown one, because a
        // differing die has ended the check before this runs. A value without an entry counts as 0
        // pawns, and the number of pawns is compared, not which ones they are.
        int Pawns(SelfRollAckPacket packet) => packet.PawnHighlight.GetValueOrDefault(received.DiceRoll)?.Count ?? 0;
        if (!AreSame("SRA", "index", received.Index, shown.Index)) yield return "index";
        if (!AreSame("SRA", "diceVal", received.DiceRoll, shown.DiceRoll)) yield return "diceRoll";
        if (!AreSame("SRA", "pawnhighlight", Pawns(received), Pawns(shown))) yield return "pawnhighlight";
    }

    private IEnumerable<string> Differences(DiceRollAckPacket received, DiceRollAckPacket shown)
    {
        // Goes along with the counts as "received_shown", for example "True_False"; it isn't
        // compared by itself.
        var waste = $"{received.IsWasteTurn}_{shown.IsWasteTurn}";
        // The statistics name the field that differs, here "index", while the failure is reported
        // as "pawnProgressArr". The same goes for the die below and for captures.
        if (!AreSame("DRA", "index", received.Index, shown.Index, waste)) yield return "pawnProgressArr";
        if (!AreSame("DRA", "diceVal", received.DiceRoll, shown.DiceRoll, $"{received.diceRollType}_{shown.diceRollType}")) yield return "pawnProgressArr";
        foreach (var difference in OutcomeDifferences("DRA", received, shown, waste)) yield return difference;
        // What else could have been moved is only counted.
        ComparePawnHighMap(received.PawnHighlight, shown.PawnHighlight);
        if (!AreSame("DRA", "nextIndex", Next(received), Next(shown))) yield return "nextIndex";
    }

    private IEnumerable<string> Differences(PawnMoveAckPacket received, PawnMoveAckPacket shown)
    {
        if (!AreSame("PMA", "index", received.Index, shown.Index)) yield return "pawnProgressArr";
        foreach (var difference in OutcomeDifferences("PMA", received, shown, "")) yield return difference;
        if (!AreSame("PMA", "nextIndex", Next(received), Next(shown))) yield return "nextIndex";
    }

    /// <summary>
    /// Iterators can't return another sequence whole, so the callers pass these names on one by
    /// one, which keeps the check lazy. Family is only extra text for the statistics.
    /// </summary>
    private IEnumerable<string> OutcomeDifferences(string kind, TurnAckPacket received, TurnAckPacket shown, string family)
    {
        // A difference in the pawns is counted twice: with its detail under "progressArr" inside
        // the comparison, and here under the kind of packet.
        if (!CompareProgressArray(received.PawnProgressArray, shown.PawnProgressArray)) yield return Count(kind, "pawnProgressArr", "", family);
        if (!CompareCaptureArray(received.CaptureInfoArray, shown.CaptureInfoArray))
        {
            Count(kind, "captureArray", "", family);
            yield return "pawnProgressArr";
        }
        if (!CompareScoreMap(received.PlayerScoreInfoMap, shown.PlayerScoreInfoMap)) yield return Count(kind, "scoreMap", "", family);
    }

    /// <summary>The seat that the turn passes to; -1 when the same player goes on.</summary>
    private static int Next(TurnAckPacket packet) => packet.NextIndex == packet.Index ? -1 : packet.NextIndex;

    /// <summary>Whether the same pawns stand on the same cells, in whatever order, and by the same last step.</summary>
    private bool CompareProgressArray(List<PawnProgressInfo> received, List<PawnProgressInfo> shown)
    {
        // The loop below looks up received pawns among the shown ones, not the reverse, so without
        // equal counts an extra shown pawn would go unnoticed.
        if (received.Count != shown.Count)
        {
            TW.StatsController.CountV2("mismatch", (int)DuzuCache.ClientVersion, "progressArr", "count", $"{received.Count}_{shown.Count}", Instance);
            return false;
        }
        foreach (var movement in received)
        {
            if (Find(shown, movement) is { } same)
            {
                if (!EndAlike("progressArr", movement, same)) return false;
                continue;
            }
            // No shown movement matches, so the last one serves as the example for the statistics.
            // It exists, since both lists are equally long and this one has an element. At least
            // one of the three fields differs from it, and && stops there, so just one is counted:
            // cell 20 against 21 for the same pawn gives "finalPos" with "20_21".
            var other = shown[^1];
            _ = AreSame("progressArr", "index", movement.UserIndex, other.UserIndex)
                && AreSame("progressArr", "pawnId", movement.PawnId, other.PawnId, $"{Way(movement)}_{Way(other)}")
                && AreSame("progressArr", "finalPos", movement.FinalPos, other.FinalPos);
            return false;
        }
        return true;
    }

    /// <summary>
    /// Two empty lists are alike. Unequal lengths or a capture without a match send no detail from
    /// here; the caller counts them.
    /// </summary>
    private bool CompareCaptureArray(List<CaptureMetaInfo> received, List<CaptureMetaInfo> shown) =>
        received.Count == shown.Count
            && received.TrueForAll(capture => Find(shown, capture) is { } same && EndAlike("captureArr", capture, same));

    /// <summary>Compares the players' points and ranks, in Rush.</summary>
    private bool CompareScoreMap(Dictionary<string, PlayerScoreInfo> received, Dictionary<string, PlayerScoreInfo> shown)
    {
        // Under other rules the scores count as equal unseen. In Rush, a player missing from the
        // shown map is a difference, too.
        if (!controller.IsRush()) return true;
        foreach (var (pid, score) in received)
            if (!shown.TryGetValue(pid, out var other) || !AreSame("scoreMap", "score", score.Score, other.Score)
                || !AreSame("scoreMap", "rank", score.Rank, other.Rank))
                return false;
        return true;
    }

    /// <summary>
    /// Returns nothing, so it can't change the verdict. It is reached only when die, pawns,
    /// captures and scores agree, and counts the first differing value at most.
    /// </summary>
    private void ComparePawnHighMap(Dictionary<int, List<PawnIdentifier>> received, Dictionary<int, List<PawnIdentifier>> shown)
    {
        if (ExperimentController.Variant(ExperimentNames.DUZU_STATS_FREEZE) != 2) return;
        foreach (var (value, pawns) in received)
        {
            var others = shown.GetValueOrDefault(value);
            // A missing value gives null, which equals no count, not even 0; it is counted as
            // "key_miss". Two received pawns against one shown give "2_1".
            if (others?.Count == pawns.Count) continue;
            TW.StatsController.CountV2("mismatch", value, "pawnHigh", others == null ? "key_miss" : $"{pawns.Count}_{others.Count}", $"{received.Count}",
                $"{shown.Count}", Instance);
            return;
        }
    }

    private static T? Find<T>(List<T> movements, T like) where T : PawnMovementInfo =>
        movements.Find(movement => (movement.PawnId, movement.UserIndex, movement.FinalPos) == (like.PawnId, like.UserIndex, like.FinalPos));

    /// <summary>
    /// Looks at the last step alone, so different ways to it pass. Two movements without steps are
    /// alike.
    /// </summary>
    private bool EndAlike(string kind, PawnMovementInfo received, PawnMovementInfo shown)
    {
        var (last, other) = (received.MovementArray.LastOrDefault(), shown.MovementArray.LastOrDefault());
        if (last != other) TW.StatsController.CountV2("mismatch", 1, kind, "movementArr", $"{last}_{other}", "", Instance);
        return last == other;
    }

    private static string Way(PawnMovementInfo movement) => string.Join(',', movement.MovementArray);

    /// <summary>
    /// Not a pure comparison: each call that finds a difference sends a count, so calling it twice
    /// for one field counts twice.
    /// </summary>
    private bool AreSame(string kind, string field, int received, int shown, string family = "")
    {
        if (received != shown) Count(kind, field, $"{received}_{shown}", family);
        return received == shown;
    }

    /// <returns>The name of the field that differs.</returns>
    private string Count(string kind, string field, string classs, string family)
    {
        TW.StatsController.CountV2("mismatch", (int)DuzuCache.ClientVersion, kind, field, classs, family, Instance);
        return field;
    }
}
