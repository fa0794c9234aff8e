namespace Duzu;

/// <summary>Power play that costs nothing shows itself once on each day.</summary>
public sealed class PowerPlayLobbyAutoShow : ILobbyAutoShow
{
    private const long Day = 86_400;

    public int GetPopUpId() => POPUPS.POWER_PLAY_PROMO_POPUP;
    public int GetPriority() => 400;
    public bool CanShow() => PowerPlayController.Instance is { Data: { cost: 0, isRewardCollected: false } } power && power.IsFeatureFreePowerUpActive() && DuzuCache.PowerPlayToldOn != Utils.SecondsNow() / Day;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    public void OnShowComplete(bool shown) => DuzuCache.PowerPlayToldOn = Utils.SecondsNow() / Day;
}

public static partial class DuzuCache
{
    /// <summary>The day on which power play last showed itself in the lobby.</summary>
    public static long PowerPlayToldOn { get => powerPlayToldOn_.Value; set => powerPlayToldOn_.Value = value; }
    private static readonly CacheValue<long> powerPlayToldOn_ = Long(PerPlayer("tw:t:powerplay_popup"));
}
