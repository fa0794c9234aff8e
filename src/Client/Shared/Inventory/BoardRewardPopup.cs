/*
 * Shows the popup for a board that was bought and lets the player equip it.
 * ActionShowBoardRewardPopup creates the popup, gives it the ids of pack and board, and then shows
 * it. OnPopupEnable fills in the texts and picture and starts the animation, OnEquip puts the
 * board to use, and OnPopupDisable stops the tweens. Everything about the board is looked up by
 * the id from SetBoard, so that must be set before the popup is enabled.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int BOARD_REWARD_POPUP = Add("Popups/Lobby/BoardRewardPopup");
}

public sealed class ActionShowBoardRewardPopup : PopupAction
{
    private string packageId_ = "", assetId_ = "";

    public static ActionShowBoardRewardPopup Create(string packageId, string assetId) => new() { packageId_ = packageId, assetId_ = assetId };

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.BOARD_REWARD_POPUP, popup =>
    {
        // The ids must be in place before ShowPopup, because OnPopupEnable reads them for its
        // title and picture.
        popup?.GetComponent<BoardRewardPopup>()!.SetBoard(packageId_, assetId_);
        PopupController.Instance.ShowPopup(popup);
        // The action is over as soon as the popup is shown; it doesn't wait until the player
        // closes it.
        OnComplete();
    });
}

/// <summary>Shows a board that was bought: it comes out of the light, and can be played on at once.</summary>
public sealed class BoardRewardPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float AppearTime = 1, PulseScale = 1.065f, PulseTime = .75f, StarTurnTime = 10, GlowTurnTime = 15;

    [Bound] private Frame StarBackground = null!, GlowImage = null!, MessagePanel = null!;
    [Bound] private Picture BoardImage = null!;
    [Bound] private SceneObject SpinnerPos = null!;
    [Bound] private Label MessageBoxText = null!, BoardNameText = null!, EquipNowText = null!;
    [Bound] private Button EquipButton = null!;
    private string packId_ = "", assetId_ = "";

    public void SetBoard(string packId, string assetId) => (packId_, assetId_) = (packId, assetId);

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "reward_collect", "board", assetId_, packId_);
        MessageBoxText.UpdateTokenAndRefresh("CONGRATULATIONS_UNLOCKED_TOKEN");
        EquipNowText.UpdateTokenAndRefresh("EQUIP_NOW_TOKEN");
        BoardNameText.UpdateTokenAndRefresh(Board.Item.Title);
        ShowPicture();
        // The picture may still be on its way.
        Follow(InventoryController.Instance.OnInventoryUpdate, ShowPicture);
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_REWARD_GRANT, SOUNDPOOL.COMMON);
        Animate();
    }

    /// <summary>
    /// Looked up anew at each use, so OnEquip sees the state after equipping and ShowPicture the
    /// present picture.
    /// </summary>
    private InventoryCardInfo Board => InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.BOARD, assetId_)!;

    private void ShowPicture()
    {
        // While the bundle is on its way the spinner stands in for the picture. Once it isn't, the
        // picture is shown, or the general board reward if none has that name. Each inventory
        // update runs this again.
        var isComing = AssetBundleManager.IsOnItsWay(Board.Picture);
        SpinnerPos.SetActive(isComing);
        BoardImage.Object.SetActive(!isComing);
        if (!isComing) BoardImage.Art = Art.Pictures.Named(Board.Picture) ?? Art.Pictures.Find("reward", "board")!;
    }

    /// <summary>
    /// The delays stagger the parts: stars at .5 seconds, board at 1.2, glow at 1.3, message and
    /// button at 1.7. Each grows for one second, so all are there after 2.7.
    /// </summary>
    private void Animate()
    {
        (StarBackground.Rotation, GlowImage.Rotation) = (0, 0);
        Appear(StarBackground, .5f);
        StarBackground.Rotate(360, StarTurnTime).Delay(1).Ease(Ease.Linear).Loop();
        // The pulse waits until the board has fully grown, at 2.2 seconds, because both tweens
        // change the same scale.
        Appear(BoardImage.Frame, 1.2f).OnComplete(() => BoardImage.Frame.Scale(PulseScale, PulseTime).Yoyo());
        Appear(GlowImage, 1.3f);
        GlowImage.Rotate(360, GlowTurnTime).Delay(1.5f);
        Appear(MessagePanel, 1.7f);
        Appear(EquipButton.Frame, 1.7f);
    }

    /// <summary>
    /// The scale is set to zero at once, so the part stays out of sight during its delay. The tween
    /// is returned for callers that want to chain more to it.
    /// </summary>
    private static Tween Appear(Frame part, float after)
    {
        part.Scale = default;
        return part.Scale(1, AppearTime).Delay(after);
    }

    public void OnPopupDisable()
    {
        // The turning stars and the pulsing board would otherwise run on without end. A part that
        // Animate newly moves belongs in this list too.
        foreach (var part in new[] { StarBackground, BoardImage.Frame, GlowImage, MessagePanel, EquipButton.Frame }) Tweens.Kill(part);
    }

    private async Task OnEquip(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "pack_equipped", "", "board", assetId_, packId_);
        await InventoryController.Instance.OnEquipClicked(button, Board);
        // If equipping didn't succeed, the popup stays open and the player can try again.
        if (Board.state == InventoryCardState.EQUIPPED) Hide();
    }
}
