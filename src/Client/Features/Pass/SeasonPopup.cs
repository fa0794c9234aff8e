namespace Duzu;

/// <summary>Whatever speaks of the season goes with it: neither a price nor a reward outlives it.</summary>
public abstract class SeasonPopup : PopupBase, IPopupEnable, IPopupDisable
{
    protected static TokkaraPassController Pass => TokkaraPassController.Instance;

    public virtual void OnPopupEnable() => Pass.OnTokkaraPassSeasonEnded += OnTokkaraPassSeasonEnded;

    public virtual void OnPopupDisable()
    {
        CancelAll();
        if (TokkaraPassController.NullableInstance is { } pass) pass.OnTokkaraPassSeasonEnded -= OnTokkaraPassSeasonEnded;
    }

    protected virtual void OnTokkaraPassSeasonEnded() => Hide();
}
