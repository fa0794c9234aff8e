namespace Duzu;

/// <summary>
/// Asks anew for what is on offer once the player has got a thing of it in another way: nothing is sold to who has it, and the server puts something else
/// in its place.
/// </summary>
/// <param name="owner">The offers' controller.</param>
/// <param name="promised">All that is on offer.</param>
/// <param name="ask">Called once for each such thing: not every server has something else for it.</param>
public sealed class OwnedMeanwhile(Component owner, Func<IEnumerable<TokkaraPassReward>> promised, Action ask)
{
    /// <summary>Seconds until it's looked for: what an offer itself has given isn't on offer any more by then.</summary>
    private const float UntilTaken = 1;

    private HashSet<(string, string)> owned_ = [];

    /// <summary>
    /// Looks soon whether the player has got such a thing. The owner follows <see cref="InventoryController.OnInventoryUpdate"/> by this.
    /// </summary>
    public void LookSoon()
    {
        if (!owner.IsScheduled(nameof(OwnedMeanwhile))) owner.Schedule(nameof(OwnedMeanwhile), Look, UntilTaken);
    }

    private void Look()
    {
        var before = owned_;
        owned_ = [.. promised().Where(IsOwned).Select(DuzuRewards.KeyOf)];
        if (!owned_.IsSubsetOf(before)) ask();
    }

    private static bool IsOwned(TokkaraPassReward reward) =>
        InventoryController.Instance.IsInventoryIdOwned($"{reward.type}", InventoryController.GetSanitizedId($"{reward.type}", reward.GetId()));
}
