/*
 * Sets up a picture of the team's stage and the player's die, renders it to a PNG and hands it out
 * along with a text. Init has to fill the picture first and returns false while the theme has no
 * asset. Share then copies the text, shows the object, captures it and starts the save without
 * waiting for it. The object is hidden again after Stay seconds, whether or not the file could be
 * written.
 */
namespace Duzu;

/// <summary>
/// A picture for friends: what the team has built, with the player's own die. There is no share sheet on the desktop: the text is copied to the
/// clipboard, and the picture saved in the player's pictures folder.
/// </summary>
public sealed class ShareView : Component
{
    private const string FileName = "share_co_op.png";
    private const int PictureWidth = 1080;
    private const float Stay = 2.5f;

    [Bound] private Label m_titleText = null!;
    [Bound] private Picture m_baseImage = null!, m_shareDice_1 = null!;
    [Bound] private SceneObject StageParent = null!;

    private static CoOpController CoOp => CoOpController.Instance;

    /// <returns>False while the event's pictures aren't there.</returns>
    public bool Init()
    {
        var theme = CoOp.Theme;
        if (theme.Asset is not { } asset) return false;
        m_titleText.UpdateTokenAndRefresh(theme.TitleToken);
        m_baseImage.Art = theme.ArtOf(asset.Background) ?? "";
        // Walks a copy of the list, so that destroying a child can't disturb the loop.
        foreach (var old in StageParent.Children.ToArray()) old.Destroy();
        if (asset.EventStageTemplates is { Length: > 0 } stages)
        {
            // The index is capped at the last template: with 3 templates, index 5 picks number 2,
            // counted from 0.
            var template = stages[Math.Min(CoOp.getStageIndex(false), stages.Length - 1)];
            Views.Create("Widgets/EventStageView", StageParent).GetComponent<EventStageView>()!.Init(template, theme.ArtOf(template.Template));
        }
        SetDice();
        return true;
    }

    private void SetDice()
    {
        var (kind, id) = (InventoryController.GetTypeString(InventoryCardType.DICE),
            UserController.GetCurrentUser()?.GetCurrentEquippedAsset(InventoryCardType.DICE)
                ?? "");
        // If there is no such die or its picture isn't found, the general reward picture for dice
        // takes its place.
        m_shareDice_1.Art = (InventoryController.Instance.GetAssetInfo(kind, id) is { } die ? Art.Pictures.Named(die.Picture) : null)
            ?? Art.Pictures.Find("reward", kind) ?? "";
    }

    public void Share(TournamentState tournamentState)
    {
        Utils.CopyToClipboard(CoOp.GetShareText(tournamentState, CoOp.Theme.Asset));
        Object.SetActive(true);
        Object.MoveToFront();
        // The capture is finished before Save begins; only the writing goes on in the background.
        Log.Watch(Save(CreatePicture()));
        // Has to come before Schedule, or it would cancel the new hiding as well as the one left
        // by an earlier Share.
        CancelAll();
        Schedule(() => Object.SetActive(false), Stay);
    }

    internal byte[] CreatePicture()
    {
        using var image = Stage.Capture(PictureWidth, Object);
        using var data = image.Encode(SkiaSharp.SKEncodedImageFormat.Png, 90);
        // Copies the bytes out, because data and image are disposed on return.
        return data.ToArray();
    }

    private static async Task Save(byte[] picture)
    {
        var folder = Environment.GetFolderPath(Environment.SpecialFolder.MyPictures);
        try
        {
            // Some machines have no such folder.
            if (folder.Length == 0) throw new DirectoryNotFoundException();
            // The name is fixed, so each new picture replaces the one before.
            await File.WriteAllBytesAsync(Path.Combine(folder, FileName), picture);
            Toast.Show("COOP_PICTURE_SAVED", ("NAME", FileName));
            Count("send_success", "");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // Share has copied the text by now, so the player still has something to send.
            Toast.Show("INVITATION_COPIED");
            Count("send_fail", exception.GetType().Name);
        }
    }

    private static void Count(string what, string why) => TW.StatsController.CountV2("chatbot", 1, "co_op_share", what, why);
}
