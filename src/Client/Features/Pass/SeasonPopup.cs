namespace Duzu;

/// <summary>A popup about the season, which closes when the season ends.</summary>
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

    /// <summary>Closes the popup when the server tells of another season, which may happen before this one's time is over.</summary>
    private void FollowSeason()
    {
        if (Pass.TokkaraPassData?.eventId != season_) OnTokkaraPassSeasonEnded();
    }

    protected virtual void OnTokkaraPassSeasonEnded() => Hide();
}
