using System.Numerics;

namespace Duzu;

/// <summary>One of the four seats: its player, how many of their pawns are home, and the die when it's their turn.</summary>
public sealed partial class PlayerComponent : Component
{
    [Bound] public Dice DiceRef = null!;
    private const float NameBesideDie = 176, NameAlone = 340, FlagWidth = 68;

    [Bound] private SceneObject DiceHolder = null!;
    [Bound] private SceneObject HandImg = null!;
    /// <summary>The hand that shows where to tap, in place of the usual one, when several people share the device.</summary>
    [Bound] private SceneObject SideHand = null!;
    [Bound] public ProfilePicComponent ProfilePicComponent = null!;
    [Bound] private AutoBot AutoBot = null!;
    [Bound] private MuteComponent MuteComponent = null!;
    /// <summary>What the player pays into the pot of a private table, while the table waits.</summary>
    [Bound] private SceneObject BetAmtContainer = null!;
    [Bound] private Label BetAmtTxt = null!;
    [Bound] public IconFlyTrail miniEventsTrail = null!;
    [Bound] private Looks Plate = null!;
    [Bound] private Label Name = null!;
    [Bound] private Picture Flag = null!;
    private bool hasFlag_;
    [Bound] private SceneObject Pawns = null!;
    [Bound] private Picture Sign = null!;
    [Bound] private Shape ColourRing = null!;

    private Vector2 handInitPos_, sideHandInitPos_;
    private double leftAt_ = -1;

    public int index_ { get; private set; } = -1;
    public int Index => index_;
    /// <summary>Whether it's this seat's turn, with the die there.</summary>
    public bool IsActivated { get; private set; }

    public AutoBot GetAutoBot() => AutoBot;
    public MuteComponent GetMuteComponent() => MuteComponent;
    public SceneObject getBetContainer() => BetAmtContainer;

    protected override void OnCreated()
    {
        (handInitPos_, sideHandInitPos_) = (HandImg.Frame.AnchoredPosition, SideHand.Frame.AnchoredPosition);
        HideHand();
        DiceHolder.SetActive(false);
    }

    protected override void OnEnabled() => Follow(GameController.OnBetAmtUpdated, UpdateBetAmt);

    protected override void OnDisabled() => HideHand();

    public void InitializePlayer(int index, bool isOffline)
    {
        index_ = index;
        AutoBot.SetUserIndex(index);
        AutoBot.AutoBotOff();
        SetDiceChargeSound(false);
        ProfilePicComponent.index_ = index;
        var colour = PlayerColours.NameOf(GameController.Instance.GetColorOfPlayer(index, true));
        Sign.Art = $"Art/seat-mark-{colour}";
        ColourRing.Color = ViewValues.Color(colour);
        UpdateHomePawns();
        MuteComponent.initializeMuteLayer(index, isOffline);
        UpdateBetAmt();
    }

    public void UpdateBetAmt()
    {
        var controller = GameController.Instance;
        BetAmtContainer.SetActive(controller.IsEligibleForNewPrivateGameFlow() && !controller.IsDashModeGame() && !controller.IsActive());
        BetAmtTxt.Text = Utils.GetShortNumber(controller.GetBetAmount());
        GiveNameRoom();
    }

    /// <summary>Lights one lamp for each pawn that is home.</summary>
    public void UpdateHomePawns()
    {
        var player = GameController.Instance.Game?.GetPlayerByIndex(index_);
        var home = player?.PawnPos.Count(pawn => GameController.Instance.CurrentGameHandler?.HasReachedHome(pawn.Value) == true) ?? 0;
        var name = PlayerColours.NameOf(GameController.Instance.GetColorOfPlayer(Math.Max(0, index_), true));
        for (var i = 0; i < Pawns.Children.Count; i++)
        {
            var light = Pawns.Children[i].GetComponent<Looks>()!;
            var isNew = i < home && !light.Has("selected");
            light.Set("onCream", Plate.Has("active"));
            light.Set("selected", i < home);
            light.Set("yellow", name == "yellow");
            if (i < home) light.GetComponent<Shape>()!.Color = ViewValues.Color(name);
            if (!isNew) continue;
            light.Frame.Scale = new(2.4f);
            light.Frame.Scale(1, .5f).Ease(Ease.OutBack).CompleteWhenStopped();
        }
        // Nobody comes home in Rush: the name has the room for itself.
        Pawns.SetActive(!GameController.Instance.IsRush());
        Name.Frame.Y = Pawns.ActiveSelf ? 0 : -26;
        Flag.Frame.Y = Name.Frame.Y - 13;
    }

    /// <summary>Shows the player's name. Names that were won shine; the player on this device is simply "You".</summary>
    public void SetName(GamePlayer player, bool isMe)
    {
        if (isMe) Name.UpdateTokenAndRefresh("YOU_TOKEN");
        else Name.UpdateTextAndRefresh(player.Name);
        var look = NameInGoldController.Instance.HasNameInGold(player.Pid, player.nameInDiamond ? NameLooks.Diamond : player.nameInGold ? NameLooks.Gold : "",
            FakeNameInGoldType.InGame);
        var isDiamond = look == NameLooks.Diamond && NameInGoldController.Instance.HasDiamonds;
        Plate.Set("diamond", isDiamond);
        Plate.Set("gold", look.Length > 0 && !isDiamond);
    }

    /// <summary>Shows where the player is from; nothing at tables of one device, and for whoever has left.</summary>
    public void SetCountry(string country)
    {
        hasFlag_ = country.Length > 0;
        if (hasFlag_) Flag.Art = Art.Pictures.Find("flag", country)!;
        GiveNameRoom();
    }

    public void SetDiceId(GamePlayer player) => SetDiceSkinWithLevel(player.QuestAssetUsed.GetValueOrDefault("dice", "default"), getDiceLevel(player));
    public void SetDiceSkinWithLevel(string diceId, int diceLevel) => DiceRef.SetSkin(diceId, diceLevel);
    public static int getDiceLevel(GamePlayer player) => player.QuestAssetUsedLevel.GetValueOrDefault("dice", 1);

    public void ShowPlayerUi() => Object.SetActive(true);

    public void HidePlayerUi()
    {
        ResetUI();
        Object.SetActive(false);
    }

    public void ResetUI()
    {
        HideHand();
        miniEventsTrail.ResetTrail();
        ProfilePicComponent.ResetUI();
    }

    /// <summary>Gives the name the room that the die and the bet leave. The flag is shown only when neither of them is there.</summary>
    private void GiveNameRoom()
    {
        var isAlone = !IsActivated && !BetAmtContainer.ActiveSelf;
        Flag.Object.SetActive(hasFlag_ && isAlone);
        var flag = Flag.Object.ActiveSelf ? FlagWidth : 0;
        Name.Frame.Width = isAlone ? NameAlone - flag : NameBesideDie;
        Name.Frame.X = Name.Frame.Pivot.X > .5f ? -flag : flag;
    }

    private void LightUp(bool active)
    {
        GiveNameRoom();
        Plate.Set("active", active);
        AutoBot.LeaveRoomForDie(active);
        UpdateHomePawns();
    }

    /// <summary>Gives the turn to this seat.</summary>
    public void Activate()
    {
        IsActivated = true;
        // The hand and the power-ups reach over its neighbour.
        Object.MoveToFront();
        LightUp(true);
        DiceChargeAnim.SetActive(false);
        DicePoweredRollAnim.SetActive(false);
        DiceHolder.SetActive(true);
        // Who rolls again keeps the die.
        if (leftAt_ == Clock.Time) return;
        if (GameController.Instance is { Game: { IsGameOver: false } game } games && index_ == game.MyIndex && game.GetMyPlayer() is { AutoPlay: false }
            && !games.IsLocalModeGame())
            SoundManager.Instance.PlaySound("Sounds/my_turn", SOUNDPOOL.GAME);
        Tweens.Kill(DiceHolder);
        DiceHolder.Frame.Scale = new(.7f);
        DiceHolder.Frame.Scale(1, .22f).Ease(Ease.OutBack);
    }

    /// <summary>Takes the turn from this seat.</summary>
    public void Deactivate()
    {
        if (IsActivated) leftAt_ = Clock.Time;
        DiceRef.Reset();
        DiceHolder.SetActive(false);
        IsActivated = false;
        LightUp(false);
        HideHand();
    }

    public void ResetPlayer()
    {
        AutoBot.AutoBotOff();
        (DiceRef.autoBotOn_, DiceRef.DiceValue) = (false, 0);
        DiceRef.Reset();
    }

    /// <summary>Turns the picture to its own side of the device, where several share it.</summary>
    public void SetProfileFlip(int boardIndex, bool isOffline) => ProfilePicComponent.Frame.Rotation = isOffline ? -90 * boardIndex : 0;
}
