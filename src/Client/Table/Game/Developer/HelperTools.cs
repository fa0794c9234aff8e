/*
 * Builds one toggle per language from a template, and stays hidden until F12 is pressed. A capture
 * run goes through the chosen languages, writes one PNG for each into a common folder, and then
 * returns to the language it began with. Upload and delete don't keep a list of what was taken:
 * they search that folder anew at each click, so pictures from earlier runs are included.
 */
using System.Collections;
using System.Globalization;

namespace Duzu;

/// <summary>
/// A panel for developers, which F12 opens when the game was started with DUZU_MODE=dev. It takes pictures of the screen in each chosen language, and uploads
/// them for whoever checks the texts.
/// </summary>
public sealed class HelperTools : Component
{
    /// <summary>
    /// The tool name ends each picture's file name and is also the search pattern for upload and
    /// delete. After a change to it, they no longer find the pictures already taken.
    /// </summary>
    private const string toolname = "LOC_SC_Helper", Separator = "___", NoFolder = "fallback";
    private const int CaptureWidth = 720, FramesToSettle = 5;

    [Bound] private SceneObject ConfigurationOptions = null!;
    [Bound] private TextField screenShotName = null!, uploadFolderName = null!, friendListFoldCount = null!;
    [Bound] private Toggle Language = null!;
    [Bound] private Label Told = null!;
    private readonly List<(Languages Language, Toggle Toggle)> languageSelectionToggle = [];
    private Routine? run_;

    private static string Folder => AppFolder.Inside("captures");
    /// <summary>
    /// Directory.GetFiles throws when the folder is missing, as it is before the first capture;
    /// hence the empty list.
    /// </summary>
    private static string[] Captures => Directory.Exists(Folder) ? Directory.GetFiles(Folder, $"*{toolname}.png") : [];

    internal static void Setup()
    {
        if (ConstantsDuzu.DEVELOPMENT_MODE == "dev") Views.Create("Developer/HelperTools").SurviveSceneChanges();
    }

    protected override void OnCreated()
    {
        Follow(Stage.Pointers.KeyPressed, OnKey);
        foreach (var language in LanguageTable.All)
        {
            var toggle = Views.Copy(Language, Language.Object.Parent!);
            // The label is the first three letters of the enum name, so a name needs at least
            // three.
            toggle.Object.GetComponentInChildren<Label>(true)!.Text = $"{language}"[..3];
            toggle.SetSilently(true);
            languageSelectionToggle.Add((language, toggle));
        }
        screenShotName.SetSilently(Time);
        friendListFoldCount.SetSilently(DebugOverrides.FriendListFold.ToString(CultureInfo.InvariantCulture));
        friendListFoldCount.Changed += OnFoldChanged;
        ConfigurationOptions.SetActive(false);
    }


    private void OnKey(KeyInput key)
    {
        if (key.Key == Key.F12) ShowToolClick();
    }

    private void ShowToolClick() => ConfigurationOptions.SetActive(!ConfigurationOptions.ActiveSelf);

    private static void OnFoldChanged(string text)
    {
        // Text that is no whole number, such as a field emptied while typing, leaves the last
        // value in force.
        if (!int.TryParse(text, CultureInfo.InvariantCulture, out var fold)) return;
        DebugOverrides.FriendListFold = fold;
        Log.Watch(FriendController.Instance.Refresh());
    }

    /// <summary>Shows all planned reminders, one after the other. To see them, look at another window.</summary>
    private void OnRemindersClicked() => _TWSDK.TWSDKController.Instance.TriggerAllLocalNotifs();

    private static string Time => Clock.UtcNow.ToLocalTime().ToString("MM-dd-yyyy_HH_mm_ss", CultureInfo.InvariantCulture);

    private void OnScreenShotButtonClick()
    {
        run_?.Stop();
        run_ = StartRoutine(Capture());
    }

    private IEnumerator Capture()
    {
        var popups = string.Join('_', Stage.Scenes.FindComponents<PopupComponent>().Where(popup => popup.IsActive).Select(popup => popup.PopupName));
        // Fixed before the loop, so that the pictures of one run differ only in their language
        // part. With popups A and B open, the name reads text_A_B_scene_time.
        var (name, languageAtStart) =
            ($"{screenShotName.Text}_{popups}_{SceneController.Instance.CurrentSceneName}_{Time}", LanguageManager.Instance.CurrentLanguage);
        ConfigurationOptions.SetActive(false);
        Directory.CreateDirectory(Folder);
        foreach (var (language, _) in languageSelectionToggle.Where(one => one.Toggle.IsOn))
        {
            LanguageManager.Instance.ChangeLanguage(language);
            // The new texts need some frames to reach the screen; a picture taken at once could
            // still show the language before.
            for (var frame = 0; frame < FramesToSettle; frame++) yield return Wait.EndOfFrame;
            File.WriteAllBytes(Path.Combine(Folder, $"{name}{Separator}{language}{Separator}{toolname}.png"), Stage.Picture(CaptureWidth));
        }
        LanguageManager.Instance.ChangeLanguage(languageAtStart);
        Toast.Show(Folder);
    }

    private void OnUploadAll()
    {
        var files = Captures;
        // The upload runs as a routine of the uploader, so the message below appears without
        // waiting for its result.
        FileUploader.Instance.StartRoutine(Utils.UploadRequested(uploadFolderName.Text is { Length: > 0 } folder ? folder : NoFolder, files,
            UserApiController.Instance.getActiveApiUrl()));
        Told.Text = $"{files.Length} pictures are on their way";
    }

    private void OnDeleteScreenShot()
    {
        var files = Captures;
        foreach (var file in files) File.Delete(file);
        Told.Text = $"{files.Length} pictures deleted";
    }
}
