namespace Duzu;

/// <summary>
/// Asks for the offers anew when the player has got one of the offered things elsewhere: nobody is sold what they own, and the server offers something else
/// in its place.
/// </summary>
/// <param name="owner">The offers' controller.</param>
/// <param name="promised">All that is on offer.</param>
/// <param name="ask">Asks for the offers. Called once for each such thing, as not every server offers something else.</param>
public sealed class OwnedMeanwhile(Component owner, Func<IEnumerable<TokkaraPassReward>> promised, Action ask)
{
    /// <summary>Seconds until the check. What the player got from the offer itself is no longer offered by then.</summary>
    private const float UntilTaken = 1;

    private HashSet<(string, string)> owned_ = [];

    /// <summary>
    /// Checks soon whether the player has got one of the offered things. The owner calls this at each <see cref="InventoryController.OnInventoryUpdate"/>.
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
