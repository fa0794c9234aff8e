namespace Duzu;

/// <summary>A popup that speaks of the season, and goes with it: neither a price nor a reward outlives it.</summary>
public abstract class SeasonPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private string? season_;

    protected static TokkaraPassController Pass => TokkaraPassController.Instance;

    public virtual void OnPopupEnable()
    {
        season_ = Pass.TokkaraPassData?.eventId;
        Follow(Pass.OnTokkaraPassSeasonEnded, OnTokkaraPassSeasonEnded);
        Follow(Pass.OnProgressPointsUpdate, FollowSeason);
    }

    public virtual void OnPopupDisable() => CancelAll();

    /// <summary>Closes with the season: a server may tell of the next one before this one's time is over.</summary>
    private void FollowSeason()
    {
        if (Pass.TokkaraPassData?.eventId != season_) OnTokkaraPassSeasonEnded();
    }

    protected virtual void OnTokkaraPassSeasonEnded() => Hide();
}
