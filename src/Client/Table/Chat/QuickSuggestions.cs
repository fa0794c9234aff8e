/*
 * Offers a strip of emojis to send with one press when the server calls for it. The extended login
 * brings the configuration and the view registers when it is enabled; whichever comes second fills
 * the view, since both end in TryInitView. The controller decides whether a moment counts, then
 * the view waits, slides in, and leaves by its timer, after a press, at the result or when MayShow
 * turns false. Both share VisibleDuration, which the view sets and the controller's cooldown
 * reads.
 */
namespace Duzu;

/// <summary>One thing to say, as servers suggest it: "em:" and the id of an emoji.</summary>
public sealed class QuickSuggestionCardData
{
    public const string EMOJI_PREFIX = "em";

    public QuickSuggestionType type { get; private init; }
    public string id { get; private init; } = "";

    /// <summary>Whether this version can show a suggestion.</summary>
    public static bool isValid(string text) => text.Split(':') is [EMOJI_PREFIX, { Length: > 0 }, ..];

    /// <summary>
    /// Needs a text that isValid has accepted: without a colon there is no second part, and the
    /// index throws. From "em:smile:x" it takes "smile" and ignores the rest.
    /// </summary>
    public static QuickSuggestionCardData CreateFromStr(string text) => new() { type = QuickSuggestionType.Emoji, id = text.Split(':')[1] };
}

public enum QuickSuggestionType { None = 0, Emoji = 1 }

/// <summary>A few emojis for the moment: the server says which ones there are, and when a moment calls for them.</summary>
public sealed class QuickSuggestionController : WeakSingleTon<QuickSuggestionController>
{
    private QuickSuggestionConfig? config;
    private QuickSuggestionView? quickSuggestionView;
    private long lastQuickSuggestionShow;

    public bool IsShown => quickSuggestionView is { IsShown: true };
    /// <summary>
    /// A missing or empty list counts as no configuration: the view isn't filled, and Show turns
    /// the moment away.
    /// </summary>
    public bool Initialized => config is { suggestMsgs.Count: > 0 };

    public void OnExtendedLogin(JSONNode node)
    {
        config = Records.Read<QuickSuggestionConfig>(node);
        TryInitView();
    }

    public void RegisterView(QuickSuggestionView view)
    {
        // UnRegisterView takes the handler off again; otherwise enabling the view once more could
        // add a second one.
        GameController.OnResultShow.Add(OnResultShow);
        quickSuggestionView = view;
        TryInitView();
    }

    public void UnRegisterView()
    {
        quickSuggestionView = null;
        GameController.OnResultShow.Remove(OnResultShow);
    }

    private void TryInitView()
    {
        if (Initialized)
            quickSuggestionView?.SetSuggestions([.. config!.suggestMsgs.Where(QuickSuggestionCardData.isValid).Select(QuickSuggestionCardData.CreateFromStr)],
                config.moreOption, config.durationInSec);
    }

    /// <param name="delay">Seconds until the suggestions come: what they are about has to be seen first.</param>
    /// <param name="quickSuggestionData">What has happened, for the statistics.</param>
    public void Show(float delay, JSONNode quickSuggestionData)
    {
        // Whoever plays for the first time has enough to learn.
        if (!Initialized || GameController.Instance.LeaveLesson != null) return;
        var now = Utils.SteadyNow();
        // With the starting four seconds this is (0.3 + 4 + 1) * 1000, about 5300 milliseconds: a
        // moment 5000 after the last accepted one is only counted, one 6000 after it goes through.
        // The delay before showing isn't part of the sum.
        if (now - lastQuickSuggestionShow < (QuickSuggestionView.ShowAnimDuration + QuickSuggestionView.VisibleDuration + QuickSuggestionView.ShowDelay) * 1000)
        {
            Count("debug", "cooldownReject");
            return;
        }
        // Set before the view is asked, so the cooldown starts even if no view is registered or
        // the view is still busy and ignores the call.
        lastQuickSuggestionShow = now;
        quickSuggestionView?.Show(delay, quickSuggestionData["cl"].Text, quickSuggestionData["fa"].Text);
    }

    public void Hide(float delay) => quickSuggestionView?.Hide(delay);
    private void OnResultShow() => Hide(0);

    public void OnQuickSuggestClick(QuickSuggestionCardData card)
    {
        Count("chat", $"{card.type}_{card.id}");
        // A message that wasn't sent leaves the cards in place, so the player can press again.
        if (GameController.Instance.sendSpecialMessage(card.id, true)) Hide(0);
    }

    public void OnMoreOptionClick()
    {
        new ActionShowToggleEmojiAndQuickChatUI("quickChatMoreOption").RunAction();
        Hide(0);
    }

    internal static void Count(string counter, string phylum, string classs = "", string family = "") =>
        TW.StatsController.CountV2(counter, 1, "quick_suggestion_toaster", phylum, classs, family, GameController.Instance.getCurrentGameInstanceId());
}

public sealed class QuickSuggestionCard : Component
{
    private Picture MainImg => GetComponent<Picture>()!;
    private QuickSuggestionCardData data = null!;
    private Action<QuickSuggestionCardData> OnClickCB = null!;

    public void QuickSuggestionCardViewSetup(QuickSuggestionCardData card, Action<QuickSuggestionCardData> onClick)
    {
        (data, OnClickCB) = (card, onClick);
        ItemArt.Show(MainImg, "emoji", card.id);
    }

    private void OnClick() => OnClickCB(data);
}

/// <summary>Suggestions slide in where the table says whose turn it is, and go by themselves. Whoever has to act never sees them.</summary>
public sealed class QuickSuggestionView : Component
{
    internal const float ShowAnimDuration = .3f, HideAnimDuration = .3f, ShowDelay = 1;
    internal static float VisibleDuration { get; private set; } = 4;

    [Bound] private Frame Content = null!;
    [Bound] private SceneObject cardContainer = null!, moreOption = null!;
    [Bound] private QuickSuggestionCard Card = null!;

    private readonly List<QuickSuggestionCard> activeCards = [];
    /// <summary>Whether suggestions are there, from the first moment of showing to the last of hiding.</summary>
    private bool showState;

    private static QuickSuggestionController Suggestions => QuickSuggestionController.Instance;

    /// <summary>Whether there is room for suggestions, and nothing more important.</summary>
    public bool MayShow { get; set; }
    public bool IsShown => Content.Object.ActiveSelf;

    private float Below => -2 * Frame.Height;

    protected override void OnEnabled() => Suggestions.RegisterView(this);

    protected override void OnDisabled()
    {
        Suggestions.UnRegisterView();
        HideContent();
    }

    protected override void OnFrame()
    {
        // Covers only suggestions already on the screen; while Show still waits for its delay, its
        // callback asks MayShow itself.
        if (!MayShow && IsShown) HideContent();
    }

    public void SetSuggestions(List<QuickSuggestionCardData> suggestions, bool hasMore, float duration)
    {
        ClearExistingSuggestions();
        foreach (var suggestion in suggestions)
        {
            var card = Views.Copy(Card, cardContainer);
            card.QuickSuggestionCardViewSetup(suggestion, Suggestions.OnQuickSuggestClick);
            activeCards.Add(card);
        }
        moreOption.SetActive(hasMore);
        moreOption.MoveToFront();
        // Static, so the controller's cooldown grows with it: 6 seconds here make it about 7.3.
        VisibleDuration = duration;
    }

    private void ClearExistingSuggestions()
    {
        foreach (var card in activeCards) card.Object.Destroy();
        activeCards.Clear();
    }

    public void Show(float delay, string class_, string family)
    {
        if (showState) return;
        // Set before the delay, so that a second call while the first still waits is ignored.
        showState = true;
        Schedule(() =>
        {
            if (!MayShow)
            {
                // The slide hasn't begun, but showState has to be reset, or later calls of Show
                // would return at once.
                HideContent();
                return;
            }
            Content.Object.SetActive(true);
            Content.AnchoredPosition = new(0, Below);
            Content.MoveAnchoredY(0, ShowAnimDuration).Ease(Ease.OutCubic);
            QuickSuggestionController.Count("popup", "show", class_, family);
            // Counted from the start of the slide, so the strip stands still for the whole of
            // VisibleDuration.
            Schedule(() => Hide(0), ShowAnimDuration + VisibleDuration);
        }, delay);
    }

    public void Hide(float delay)
    {
        // While Show waits with Content inactive, this returns, and the suggestions still come.
        if (!showState || !IsShown) return;
        // Drops the timer that Show has set for hiding, and the next line stops the slide in, so
        // neither works against the slide out.
        CancelAll();
        Tweens.Kill(Content);
        Schedule(() => Content.MoveAnchoredY(Below, HideAnimDuration).Ease(Ease.InCubic).OnComplete(HideContent).CompleteWhenStopped(), delay);
    }

    private void OnMoreOptionClick()
    {
        QuickSuggestionController.Count("button", "more");
        Suggestions.OnMoreOptionClick();
    }

    private void HideContent()
    {
        CancelAll();
        Tweens.Kill(Content);
        showState = false;
        // The own turn takes them away, too.
        if (IsShown) QuickSuggestionController.Count("popup", "hide");
        // IsShown reads Content's state, so the count has to come before this line; hiding what
        // wasn't shown counts nothing.
        Content.Object.SetActive(false);
    }
}

public sealed class QuickSuggestionsFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => QuickSuggestionController.Instance.OnExtendedLogin(answer.dataNode["quickSuggest"]);
}
