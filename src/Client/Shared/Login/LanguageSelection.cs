/*
 * Lets a new player choose a language while the loading scene waits, and reports the steps to the
 * statistics. ShowLanguageSelectionAction takes the panel from the LoadingComponentHolder,
 * activates it and may start a timeout. A tap on a card, the sign-in button and the timeout all
 * end in selectLanguage, which closes the panel and hands the language to LoginController. Two
 * defaults are at work: Guess marks a card and sets the language of the panel itself, while the
 * timeout has its own rule.
 */
namespace Duzu;

/// <summary>The first thing that a new player sees: every language by its own name. The login waits for the choice.</summary>
public sealed class LanguageSelection : Component
{
    private const float MascotRise = 700;

    [Bound] private Frame mascott = null!;
    [Bound] private LanguageSelectCard languageCard = null!, Guessed = null!;
    [Bound] private Button SignInButton = null!;

    /// <summary>The language that is marked at first: nothing is chosen yet, and the device's is the best guess.</summary>
    internal static Languages Guess =>
        LanguageTable.All.FirstOrDefault(language => LanguageTable.GetLangISOCode(language) == DeviceLanguage, Languages.ENGLISH);

    protected override void OnCreated()
    {
        foreach (var language in LanguageTable.All)
        {
            // The guessed language takes the separate Guessed card; the others get copies placed
            // beside the template.
            var card = language == Guess ? Guessed : Views.Copy(languageCard, languageCard.Object.Parent!);
            card.Language = language;
            card.OnLanguageSelected += chosen => selectLanguage(chosen.Language);
        }
        SignInButton.Clicked += () =>
        {
            // Comes before the choice, because selectLanguage closes the panel and passes control
            // to the login.
            LoginController.Instance.AskHowToSignIn();
            selectLanguage(Guess);
        };
    }

    /// <summary>
    /// The part before the region: "pt-BR" and "pt_BR" both give "pt". A code that no language in
    /// the table has makes Guess fall back to English.
    /// </summary>
    private static string DeviceLanguage => Application.Locale.Split('-', '_')[0];

    /// <summary>The device's language, as statistics have it.</summary>
    private static string DeviceLanguageName => DeviceLanguage switch
    {
        "en" => "English",
        "hi" => "Hindi",
        "bn" => "Bengali",
        "it" => "Italian",
        "de" => "German",
        "id" => "Indonesian",
        "ms" => "Malay",
        "pt" => "Portuguese",
        "ar" => "Arabic",
        "ur" => "Urdu",
        "es" => "Spanish",
        "fr" => "French",
        _ => "Unknown",
    };

    protected override void OnEnabled()
    {
        ShowEmblems(false);
        LanguageManager.Instance.LoadLanguage(Guess);
        DuzuDZeroStatsController.LogEvent("popup", "language_screen", DeviceLanguageName, DZeroStatEvent.LanguageSelectionScreen);
    }

    protected override void OnDisabled() => ShowEmblems(true);

    /// <summary>Shows the loading scene's emblems, or hides them while the panel stands in their place.</summary>
    private void ShowEmblems(bool areShown)
    {
        // Does nothing outside a holder or when the scene has no emblems.
        if (Object.GetComponentInParent<LoadingComponentHolder>() is { Emblems: { } emblems }) emblems.Opacity = areShown ? 1 : 0;
    }

    protected override void OnStarted()
    {
        TW.StatsController.OpenV2("language_selection", (int)ApplicationController.Instance.TimeSinceResume);
        TW.StatsController.OpenV2("consent_popup", (int)ApplicationController.Instance.TimeSinceResume);
        // The position is read inside the callback, a frame later, so the mascot rises 700 from
        // where it stands by then.
        this.RunAfterFrame(() => mascott.MoveAnchored(mascott.AnchoredPosition + new System.Numerics.Vector2(0, MascotRise), .5f).Ease(Ease.InOutCubic));
    }

    /// <summary>Chooses a language for players who haven't chosen one in this time.</summary>
    public void ScheduleTimeout(float timeInSeconds) => Schedule(SetDefaultLanguage, timeInSeconds);

    private void SetDefaultLanguage()
    {
        // A timeout that fires when a language is already stored must not replace it.
        if (DuzuCache.Language != Languages.NONE) return;
        var language = GetDefaultLanguageForDevice();
        TW.StatsController.OpenV2("language_timeout", (int)language);
        selectLanguage(language);
    }

    /// <summary>
    /// Differs from Guess: only Arabic follows the device. With "de-DE" the timeout takes
    /// DefaultLanguage, even where the panel marks German.
    /// </summary>
    private static Languages GetDefaultLanguageForDevice() => DeviceLanguage == "ar" ? Languages.ARABIC : LanguageManager.Instance.DefaultLanguage;

    private void selectLanguage(Languages language)
    {
        TimeLogger.Instance.LogUserAction(TimeLogger.NewUserJourney.USER_LETS_BEGIN_IN_LANGUAGE_SELECTION);
        var name = $"{language}".ToLowerInvariant();
        DuzuDZeroStatsController.LogEvent("button", "language_selected", name, DZeroStatEvent.LanguageSelected);
        TW.StatsController.OpenV2("language_" + name, 0);
        // The choice accepts the policy.
        TW.StatsController.OpenV2("consent_popup_okay_button", (int)ApplicationController.Instance.TimeSinceResume);
        SoundManager.Instance.PlayClickSound();
        // Deactivating the panel also brings the emblems back, through OnDisabled.
        Object.SetActive(false);
        LoginController.Instance.SetLanguage(language);
    }
}

public partial class LoadingComponentHolder
{
    [Bound(Optional = true)] private LanguageSelection? languageSelection = null;

    [Bound(Optional = true)] internal CanvasGroup? Emblems = null;

    public LanguageSelection? GetLanguageSelection() => languageSelection;
}

public sealed class ShowLanguageSelectionAction : LoadingAction
{
    private int timeout_;

    /// <param name="timeout">Seconds after which the game chooses; it waits for ever without one.</param>
    public static ShowLanguageSelectionAction Create(int timeout = -1) => new() { timeout_ = timeout };

    protected override void Show(LoadingComponentHolder holder)
    {
        if (holder.GetLanguageSelection() is not { } selection) return;
        selection.Object.SetActive(true);
        // 0 counts as no timeout, just like the default -1; it doesn't choose at once.
        if (timeout_ > 0) selection.ScheduleTimeout(timeout_);
        holder.GetLoginButtonHolderComponent().HideLoading();
    }
}
