/*
 * Shows a panel of tools that stays across scenes and is hidden until its key is pressed. Begin
 * creates it only in development mode, and OnCreated then builds the dice buttons, fills the
 * fields and starts the statistics. OnFrame counts frames, and ShowStats reads and clears that
 * count each second. The button handlers work through the game's own controllers, and the fields
 * write to DuzuCache.
 */
using System.Collections;
using System.Globalization;

namespace Duzu;

/// <summary>
/// For developers, started with DUZU_MODE=dev: F12 opens it. It orders the next throw in games on this device, tells what the game
/// costs, pictures a screen in every language, and leads to another server.
/// </summary>
public sealed class DeveloperPanel : Component
{
    private const int Faces = 6, CaptureWidth = 720;

    [Bound] private SceneObject ConfigurationOptions = null!;
    [Bound] private Label statsText = null!;
    [Bound] private Button DiceButton = null!;
    [Bound] private TextField urlInputField = null!, friendListFoldCount = null!;
    private int frames_;

    internal static void Begin()
    {
        if (ConstantsDuzu.DEVELOPMENT_MODE == "dev") Views.Create("Developer/DeveloperPanel").SurviveSceneChanges();
    }

    protected override void OnCreated()
    {
        Stage.Pointers.KeyPressed += OnKey;
        for (var face = 1; face <= Faces; face++)
        {
            // Each pass needs its own copy of the number. The handlers would otherwise share the
            // loop variable and all send 7, its value after the loop.
            var (value, button) = (face, Views.Copy(DiceButton, DiceButton.Object.Parent!));
            button.Object.GetComponentInChildren<Picture>(true)!.Art = $"Art/die-{face}";
            button.Clicked += () => OnDiceClicked(value);
        }
        urlInputField.SetSilently(DuzuCache.DevServerAddress);
        friendListFoldCount.SetSilently(DuzuCache.DebugFriendListFold.ToString(CultureInfo.InvariantCulture));
        // Attached after the field is filled, so that opening the panel's object doesn't refresh
        // the friend list.
        friendListFoldCount.Changed += OnFoldChanged;
        Schedule(ShowStats, 1, 1);
        // Hides the options only; the key handler and the counting go on, which is how F12 can
        // bring them back.
        ConfigurationOptions.SetActive(false);
    }

    /// <summary>
    /// The event belongs to Stage.Pointers, which would otherwise hold on to the destroyed panel
    /// and go on calling it.
    /// </summary>
    protected override void OnDestroyed() => Stage.Pointers.KeyPressed -= OnKey;

    protected override void OnFrame() => frames_++;

    private void OnKey(KeyInput key)
    {
        if (key.Key == Key.F12) ConfigurationOptions.SetActive(!ConfigurationOptions.ActiveSelf);
    }

    private static void OnFoldChanged(string text)
    {
        // An empty or half-typed number such as "1x" leaves the stored fold as it was.
        if (!int.TryParse(text, CultureInfo.InvariantCulture, out var fold)) return;
        DuzuCache.DebugFriendListFold = fold;
        Log.Watch(FriendController.Instance.Refresh());
    }

    /// <summary>Servers take no orders.</summary>
    private static void OnDiceClicked(int value)
    {
        // Without a running game the click does nothing. The packet is sent for the seat whose
        // turn the game's CurrentIndex gives.
        if (GameController.Instance.Game is { } game) GameController.Instance.SendPacket(new DebugDicePacket(value, false), game.CurrentIndex);
    }

    private void ShowStats()
    {
        // Shifting by 20 divides by 1048576 and rounds down, so 52428800 bytes show as 50 MB. The
        // false keeps the measurement from waiting for a garbage collection. The count is a rate
        // only because the schedule calls this once a second; another interval would need a
        // division.
        statsText.Text = FormattableString.Invariant($"{frames_} frames/s, {GC.GetTotalMemory(false) >> 20} MB of objects, {Environment.WorkingSet >> 20} MB in all");
        frames_ = 0;
    }

    /// <summary>From the next start on; without an address as before.</summary>
    private void SaveOverridenDevAddress() => DuzuCache.DevServerAddress = urlInputField.Text.Trim();

    /// <summary>They come to whoever looks at another window.</summary>
    private void OnRemindersClicked() => _TWSDK.TWSDKController.Instance.TriggerAllLocalNotifs();

    private void OnScreenShotButtonClick() => StartRoutine(Capture());

    /// <summary>
    /// Walks through the languages over many frames, as a routine, since a new language shows only
    /// once frames have been drawn. The panel hides first to stay out of the pictures, and isn't
    /// shown again at the end.
    /// </summary>
    private IEnumerator Capture()
    {
        ConfigurationOptions.SetActive(false);
        // The language is noted here because the loop changes CurrentLanguage; it is put back
        // after the last picture.
        var (languageAtStart, folder) = (LanguageManager.Instance.CurrentLanguage, AppFolder.Inside("captures"));
        Directory.CreateDirectory(folder);
        foreach (var language in LanguageTable.All)
        {
            LanguageManager.Instance.ChangeLanguage(language);
            // Gives texts and layout five frames to settle; a picture taken at once could still
            // show the previous language.
            for (var frame = 0; frame < 5; frame++) yield return Wait.EndOfFrame;
            // The name consists of scene and language, so another run in the same scene overwrites
            // its earlier pictures.
            File.WriteAllBytes(Path.Combine(folder, $"{SceneController.Instance.CurrentSceneName}_{language}.png"), Stage.Picture(CaptureWidth));
        }
        LanguageManager.Instance.ChangeLanguage(languageAtStart);
        Toast.Show(folder);
    }
}
