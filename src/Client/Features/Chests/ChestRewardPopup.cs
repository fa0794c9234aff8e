using System.Collections;
using System.Numerics;
using Vantor;

namespace Duzu;

/// <summary>
/// A chest opens and gives out what was in it, a card at a press and the best last. All of it is the player's before the lid moves,
/// however this ends.
/// </summary>
public sealed class ChestRewardPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>A channel of its own: it ends with the popup.</summary>
    private const string Shine = "chest_shine";
    private const float SpringTime = .28f, Largest = 1.62f, TrayGap = 20, Edge = 48;

    [Bound] private Label HeaderText = null!;
    [Bound] private Frame ChestContainer = null!, Tray = null!, Cards = null!, Scene = null!;
    [Bound] private Picture ChestArt = null!, Light = null!;
    [Bound] private GrantCard Card = null!;
    [Bound] private GrantNote About = null!;
    [Bound] private Button CollectButton = null!, SkipButton = null!;
    [Bound] private ParticleEmitter Sparks = null!, Burst = null!;
    [Bound] private SceneObject[] Helpers = [];
    [Bound] private BonusItemCard Bonus = null!;

    private readonly List<GrantCard> cards_ = [];
    private string type_ = "";
    /// <summary>Of the chest that was asked for last.</summary>
    internal static string LastType = "";
    /// <summary>Offered when everything else has been seen.</summary>
    private MysteryItemData? bonus_;
    private Purse.Arrival? arrival_;
    /// <summary>Cards that have left the chest; -1 as long as it's closed.</summary>
    private int out_ = -1;
    private Routine? moving_;

    public void InitializePopup(ChestRewardResponse chest, Purse.Arrival? arrival)
    {
        (type_, arrival_, out_, bonus_) = (chest.type.Length > 0 ? chest.type : LastType, arrival, -1, chest.Content!.mysteryItem);
        HeaderText.UpdateTokenAndRefresh(ChestController.Token(type_));
        ChestArt.Art = ChestController.Art(type_);
        cards_.AddRange(GrantCard.Deal(chest.Content.GetRewards(), () => Views.Copy(Card, Cards.Object)));
    }

    public void OnPopupEnable()
    {
        foreach (var part in new[] { Tray.Object, About.Object, SkipButton.Object, Light.Object, Bonus.Object }) part.SetActive(false);
        foreach (var card in cards_) card.Object.SetActive(false);
        foreach (var helper in Helpers) helper.SetActive(true);
        CollectButton.Label!.UpdateTokenAndRefresh("CHEST_OPEN");
        CollectButton.Object.SetActive(true);
        Arrange();
        SoundManager.Instance.PlaySound(ChestSounds.Entry(type_), SOUNDPOOL.COMMON);
        Schedule(Shake, 2, 2);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        SoundManager.Instance.StopChannel(Shine);
        moving_?.Stop();
        foreach (var card in cards_) card.Object.Destroy();
        cards_.Clear();
        arrival_ = null;
    }

    private void Shake()
    {
        SoundManager.Instance.PlaySound(ChestSounds.Shake(type_), SOUNDPOOL.COMMON);
        ChestContainer.Object.GetComponent<Animator>()!.Play("Chest_Shake");
    }

    protected override void OnRectChanged()
    {
        if (cards_.Count == 0) return;
        Arrange();
        if (IsMoving) return;
        for (var i = 0; i < out_; i++) cards_[i].Finish();
        if (out_ > 0 && !IsAllOut) PutInFront(cards_[out_ - 1]);
    }

    private bool IsBroad => Frame.Width > Frame.Height;
    private bool IsMoving => moving_ is { IsDone: false };
    private bool IsAllOut => out_ > cards_.Count;

    /// <summary>Upright the card rises above the chest, in a broad window beside it.</summary>
    private (Vector2 Place, float Scale) Front => IsBroad
        ? (new(Scene.Width / 4 - 60, 40), Math.Min(Largest, (Scene.Height - 150) / Card.Frame.Height))
        : (new(0, Scene.Height * .2f), Math.Min(Largest, Scene.Height * .5f / Card.Frame.Height));

    private Vector2 ChestPlace => !IsBroad ? new(0, -Scene.Height * .3f)
        : new(out_ < 0 || IsAllOut && bonus_ == null ? 0 : -Scene.Width / 4, 0);

    private void Arrange()
    {
        // In a broad window the button is beside the cards that are out.
        var (isBeside, button) = (IsBroad && out_ >= 0, CollectButton.Frame);
        var buttonWidth = isBeside ? Frame.Width * .36f : Stage.CanvasWidth - 2 * Edge;
        Tray.Size = isBeside ? new(Frame.Width - buttonWidth - 3 * Edge, 216) : new(Stage.CanvasWidth - 2 * Edge, 290);
        Tray.AnchoredPosition = isBeside ? new((Tray.Width - Frame.Width) / 2 + Edge, Edge) : new(0, 260);
        button.Size = new(buttonWidth, button.Height);
        button.AnchoredPosition = new(isBeside ? (Frame.Width - buttonWidth) / 2 - Edge : 0, Edge);
        foreach (var place in new[] { Scene, Cards }) place.Stretch(top: 200, bottom: IsBroad ? 290 : 560);

        ChestContainer.LocalPosition = ChestPlace;
        ChestContainer.Scale = new(IsBroad ? Math.Min(Scene.Width / 2270, Scene.Height / 700) : Math.Min(1, Scene.Height / 1350));
        About.Frame.LocalPosition = new(Front.Place.X, Front.Place.Y - Card.Frame.Height * Front.Scale / 2 - 70);
        var bonus = Bonus.Frame;
        bonus.Scale = new(Math.Min(IsBroad ? Scene.Width * .45f / bonus.Width : 1, Scene.Height / (bonus.Height + 40)));
        bonus.Position = Scene.ToWorld(Front.Place);
        var size = Card.Frame.Size;
        var scale = Math.Min((Tray.Height - 40) / size.Y, (Tray.Width - 40 + TrayGap) / (cards_.Count * (size.X + TrayGap)));
        var centre = Cards.ToLocal(Tray.ToWorld(Tray.Box.Center));
        for (var i = 0; i < cards_.Count; i++) cards_[i].Home = (centre + new Vector2((i - (cards_.Count - 1) / 2f) * (size.X + TrayGap) * scale, 0), scale);
    }

    private void OnClickCollect()
    {
        if (IsAllOut) Log.Watch(Collect());
        else if (IsMoving) EndMotion();
        else moving_ = StartRoutine(out_ < 0 ? OpenChest() : ShowNext());
    }

    private IEnumerator OpenChest()
    {
        CancelAll();
        out_ = 0;
        SoundManager.Instance.PlaySound(ChestSounds.Open(type_), SOUNDPOOL.COMMON);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_GLOW_LOOP, Shine, true);
        ChestContainer.Object.GetComponent<Animator>()!.Play("Chest_Open");
        yield return Wait.Seconds(SpringTime / 2);
        ShowOpen();
        Burst.Burst();
        yield return Wait.Seconds(.35f);
        yield return ShowNext();
    }

    private void ShowOpen()
    {
        ChestArt.Art = ChestController.Art(type_, isOpen: true);
        var before = ChestContainer.LocalPosition;
        Arrange();
        ChestContainer.LocalPosition = before;
        ChestContainer.MoveLocal(ChestPlace, SpringTime).Ease(Ease.OutQuad);
        foreach (var part in new[] { Tray.Object, SkipButton.Object, Light.Object }) part.SetActive(true);
        CollectButton.Label!.UpdateTokenAndRefresh("CHEST_NEXT_CARD");
    }

    private IEnumerator ShowNext()
    {
        About.Object.SetActive(false);
        if (out_ > 0) cards_[out_ - 1].GoHome();
        if (out_ == cards_.Count)
        {
            yield return Wait.Seconds(.32f);
            ShowAll();
            yield break;
        }
        var card = cards_[out_++];
        card.Object.SetActive(true);
        card.Object.MoveToFront();
        card.Frame.LocalPosition = ChestContainer.LocalPosition;
        card.Frame.Scale = new(.3f);
        SoundManager.Instance.PlaySound(card.Rarity switch { "EPIC" => SOUNDS.DUZU_SPECIAL_CARD_2, "RARE" => SOUNDS.DUZU_SPECIAL_CARD_1, _ => SOUNDS.DUZU_CARD_FROM_CHEST }, SOUNDPOOL.COMMON);
        yield return card.Go(Front.Place, Front.Scale);
        card.Open();
        SoundManager.Instance.PlaySound(card.Rarity switch { "RARE" => SOUNDS.DUZU_BONUS_ITEM_RARE, "EPIC" => SOUNDS.DUZU_BONUS_ITEM_EPIC, "LEGENDARY" => SOUNDS.EVENT_REWARD_GRANT, _ => SOUNDS.DUZU_BONUS_ITEM_COMMON }, SOUNDPOOL.COMMON);
        Present(card);
        yield return Wait.Seconds(.26f);
    }

    /// <summary>A thing of one's own, or the last piece of one, is a reason to dance.</summary>
    private void Present(GrantCard card)
    {
        var isWhole = About.Show(card.Reward);
        if (card.Reward.type == TokkaraPassReward.RewardType.fragments) SoundManager.Instance.PlaySound(SOUNDS.DUZU_PROGRESS_TONE_NEW_LOOP, SOUNDPOOL.COMMON);
        if (!isWhole && !card.IsThing) return;
        Sparks.Frame.LocalPosition = Front.Place;
        Sparks.Burst();
        foreach (var helper in Helpers) helper.GetComponent<Animator>()?.Play("Jump");
        if (!isWhole) return;
        SoundManager.Instance.PlaySound(SOUNDS.CONFITI, SOUNDPOOL.COMMON);
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
    }

    private void PutInFront(GrantCard card) => (card.Frame.LocalPosition, card.Frame.Scale) = (Front.Place, new(Front.Scale));

    private void EndMotion()
    {
        moving_!.Stop();
        ShowOpen();
        if (out_ == 0) moving_ = StartRoutine(ShowNext());
        else
        {
            foreach (var card in cards_[..out_]) card.Finish();
            PutInFront(cards_[out_ - 1]);
            if (!About.Object.IsActive) Present(cards_[out_ - 1]);
        }
    }

    private void ShowAll()
    {
        moving_?.Stop();
        CancelAll();
        out_ = cards_.Count + 1;
        ShowOpen();
        foreach (var card in cards_)
        {
            card.Object.SetActive(true);
            card.Finish();
        }
        SkipButton.Object.SetActive(false);
        About.Object.SetActive(false);
        CollectButton.Label!.UpdateTokenAndRefresh("COLLECT_TEXT");
        Utils.PunchScale(CollectButton.Object, .08f, .3f);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_COMBO_ITEMS, SOUNDPOOL.COMMON);
        if (bonus_ == null) return;
        Bonus.Init(bonus_, granted => moving_ = StartRoutine(TakeBonus(granted)));
        Bonus.Object.SetActive(true);
        Utils.PunchScale(Bonus.Object, .1f, .4f, resetScale: false);
    }

    /// <summary>It lies with the others then.</summary>
    private IEnumerator TakeBonus(DuzuRewards granted)
    {
        Bonus.Object.SetActive(false);
        var card = GrantCard.Deal(granted.GetRewards(), () => Views.Copy(Card, Cards.Object)).First();
        cards_.Add(card);
        out_ = cards_.Count + 1;
        Arrange();
        PutInFront(card);
        card.Open();
        SoundManager.Instance.PlaySound(card.Rarity == "EPIC" ? SOUNDS.DUZU_BONUS_ITEM_EPIC : SOUNDS.DUZU_BONUS_ITEM_RARE, SOUNDPOOL.COMMON);
        Present(card);
        yield return Wait.Seconds(1.6f);
        About.Object.SetActive(false);
        foreach (var one in cards_) one.GoHome();
    }

    public override bool OnBack()
    {
        if (!IsAllOut) ShowAll();
        else if (CollectButton.Object.IsActive) Log.Watch(Collect());
        return true;
    }

    private async Task Collect()
    {
        SoundManager.Instance.PlayClickSound();
        moving_?.Stop();
        foreach (var part in new[] { CollectButton.Object, Tray.Object, Bonus.Object, About.Object }) part.SetActive(false);
        await PurseFlight.Start(arrival_, null, [.. cards_.Select(card => PurseFlight.Cargo.Of(card.Reward, card.Frame))]);
        Hide();
    }

    /// <summary>Opens them one after the other.</summary>
    public static IEnumerator Show(DuzuRewards granted)
    {
        foreach (var chest in granted.chests?.Where(chest => chest.Content != null) ?? [])
        {
            if (PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_REWARD_POPUP) is not { } popup) yield break;
            popup.GetComponent<ChestRewardPopup>()!.InitializePopup(chest, granted.Arrival);
            PopupController.Instance.ShowPopup(popup);
            yield return Wait.Until(() => !PopupController.Instance.IsPopupActive(popup));
        }
    }
}

/// <summary>How a type of chest sounds.</summary>
internal static class ChestSounds
{
    public static string Entry(string type) => type switch
    {
        "DIAMOND" => SOUNDS.DUZU_CHEST_ENTRY_DIAMOND, "EMERALD" => SOUNDS.DUZU_CHEST_ENTRY_EMERALD, "RUBY" => SOUNDS.DUZU_CHEST_ENTRY_RUBY,
        "GOLD" => SOUNDS.DUZU_CHEST_ENTRY_EPIC, "SILVER" => SOUNDS.DUZU_CHEST_ENTRY_RARE, "STARTER" => SOUNDS.DUZU_CHEST_ENTRY_COMMON, _ => SOUNDS.DUZU_CHEST_ENTRY_BRONZE,
    };

    public static string Shake(string type) => type switch
    {
        "SILVER" => SOUNDS.DUZU_CHEST_SHAKE_RARE, "BRONZE" => SOUNDS.DUZU_CHEST_SHAKE_BRONZE, "STARTER" => SOUNDS.DUZU_CHEST_SHAKE_COMMON, _ => SOUNDS.DUZU_CHEST_SHAKE_EPIC,
    };

    public static string Open(string type) => type switch
    {
        "DIAMOND" => SOUNDS.DUZU_CHEST_OPEN_DIAMOND, "EMERALD" => SOUNDS.DUZU_CHEST_OPEN_EMERALDD, "RUBY" => SOUNDS.DUZU_CHEST_OPEN_RUBY,
        "SILVER" => SOUNDS.DUZU_CHEST_OPEN_RARE, "BRONZE" => SOUNDS.DUZU_CHEST_OPEN_BRONZE, "STARTER" => SOUNDS.DUZU_CHEST_OPEN_COMMON, _ => SOUNDS.DUZU_CHEST_OPEN_EPIC,
    };
}

public static partial class RewardSteps
{
    public static readonly bool Chests = Shown.Add(ChestRewardPopup.Show, order: -1);
}
