namespace Duzu;

/// <summary>Rewards for watching advertisements. As yet it knows what the player has seen of them.</summary>
public sealed class AdsController : AbstractController<AdsController>
{
    /// <summary>A popup was shown on this visit: the summary after a game then stays away.</summary>
    public bool SummaryPopupShown { get; set; }
}
