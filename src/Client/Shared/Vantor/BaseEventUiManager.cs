using Duzu;
using SkiaSharp;

namespace Vantor;

/// <summary>The names of an event's texts and pictures, which its server may bring.</summary>
public static class VantorEventTokens
{
    public static string EventToken(string eventName) => $"VTR_{eventName}_EVENT_TOKEN";
    public static string PromoDescToken(string eventName) => $"VTR_{eventName}_PROMO_DESC_TOKEN";
    public static string PromoBgSpriteName(string eventName) => $"VTR_{eventName}_PROMO_BG";
}

/// <summary>The invitation to an event: its popup, its texts and rewards, and when it shows.</summary>
public sealed record PromoPopupConfig
{
    /// <summary>One of POPUPS: a view with a <see cref="GenericEventPromoPopup"/>.</summary>
    public required int PopupKey { get; init; }
    /// <summary>The event's name within the names of its texts: "MPM".</summary>
    public required string EventName { get; init; }
    public required Func<bool> CanShow { get; init; }
    /// <summary>The rewards for the whole event, by "", or for a part, by its id.</summary>
    public required Func<string, JSONNode> GetRewardJson { get; init; }
    /// <summary>The ids of the event's parts, whose money is added to the rewards for the whole event.</summary>
    public Func<IEnumerable<string>> GetChildFeatureRewardIds { get; init; } = static () => [];
    public required Func<string, SKImage?> GetSprite { get; init; }
    /// <summary>The name of the text with the present event's name.</summary>
    public required Func<string> ThemNameToken { get; init; }
    public required string StartButtonToken { get; init; }
    public required Action OnStartButtonClick { get; init; }
    public Action? OnCloseButtonClick { get; init; }
    public Action? OnShow { get; init; }
}

/// <summary>Shows the popups of an event, and its invitation, once in each season.</summary>
public class BaseEventUiManager(BaseCacheHelper _baseCacheHelper)
{
    private PromoPopupConfig? _promoPopupConfig;

    /// <summary>Makes a popup ready, and returns its component; <see cref="ShowPopup"/> shows it.</summary>
    public static T? CreateAndGetPopup<T>(int popup) where T : class => PopupController.Instance.CreateAndGetPopup(popup)?.GetComponent<T>();
    /// <summary>The component of a popup that shows; null while it doesn't.</summary>
    public static T? GetActivePopup<T>(int popup) where T : class => PopupController.Instance.GetPopup(popup, true)?.GetComponent<T>();

    /// <summary>Shows a popup, unless it's open already.</summary>
    public static void ShowPopup(Component popup, Action? updateAction = null)
    {
        if (!PopupController.Instance.IsPopupActive(popup.Object)) PopupController.Instance.ShowPopup(popup.Object, upDateAction: updateAction);
    }

    public void ConfigurePromoPopup(PromoPopupConfig config) => _promoPopupConfig = config;

    public bool CanShowPromoPopup() => !_baseCacheHelper.IsIntroSeen() && _promoPopupConfig?.CanShow() == true;

    public void PreparePromoPopup(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(_promoPopupConfig!.PopupKey, popup =>
    {
        popup?.GetComponent<GenericEventPromoPopup>()!.Init(BuildPromoParams());
        onLoaded(popup);
    });

    /// <summary>Prepares the invitation for the lobby; calls back with null when it isn't due any more.</summary>
    public void PreparePromoPopupForAutoShow(Action<SceneObject?> onLoaded)
    {
        if (CanShowPromoPopup()) PreparePromoPopup(onLoaded);
        else onLoaded(null);
    }

    /// <summary>Shows the invitation without waiting for the lobby's turn. False when it isn't due.</summary>
    public bool CheckAndShowPromoPopup()
    {
        if (!CanShowPromoPopup()) return false;
        PreparePromoPopup(popup => OnPromoPopupShowComplete(PopupController.Instance.ShowPopup(popup)));
        return true;
    }

    public GenericEventPromoPopup.InitParams BuildPromoParams() => _promoPopupConfig is not { } config ? new() : new()
    {
        themeImage = config.GetSprite(VantorEventTokens.PromoBgSpriteName(config.EventName)), themNameToken = config.ThemNameToken(),
        descTextToken = VantorEventTokens.PromoDescToken(config.EventName),
        startButtonToken = config.StartButtonToken, onStartButtonClick = config.OnStartButtonClick, onCloseButtonClick = config.OnCloseButtonClick,
        finalRewardsData = LoadRewardsForPromoPopup(config),
    };

    private static List<TokkaraPassReward> LoadRewardsForPromoPopup(PromoPopupConfig config) =>
        RewardsResolver.MergeChildRewards(TokkaraPassReward.DeserializeBulk(config.GetRewardJson("")),
            config.GetChildFeatureRewardIds().SelectMany(id => TokkaraPassReward.DeserializeBulk(config.GetRewardJson(id))));

    /// <summary>Counts an invitation that was seen; whoever hasn't seen it is invited again.</summary>
    public void OnPromoPopupShowComplete(bool shown)
    {
        if (!shown) return;
        _baseCacheHelper.MarkIntroSeen();
        _promoPopupConfig?.OnShow?.Invoke();
    }
}

/// <summary>Lets the lobby show an event's invitation. Each event derives a class from this, which the lobby finds by itself.</summary>
public abstract class DynamicLobbyAutoShow(int popup, int priority, Func<BaseEventUiManager> manager) : ILobbyAutoShow
{
    public int GetPopUpId() => popup;
    public int GetPriority() => priority;
    public bool CanShow() => manager().CanShowPromoPopup();
    public void GetPopUp(Action<SceneObject?> onLoaded) => manager().PreparePromoPopupForAutoShow(onLoaded);
    public void OnShowComplete(bool shown) => manager().OnPromoPopupShowComplete(shown);
}
