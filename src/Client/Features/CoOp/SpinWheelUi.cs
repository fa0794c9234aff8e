/*
 * Runs a prize wheel in three layers: the stake and its buttons, the turning wheel, and the single
 * field that draws itself. Init hands the slots of the config to the wheel, and a change of stake
 * passes from SetMultiplier through the wheel to its fields. A press on the button goes through
 * the checks for a block, the balance and the connection, and then asks the controller for the
 * field. The wheel turns only once that answer is there, so the animation shows a result and never
 * decides it.
 */
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>The wheel with its price: what can be staked, and the button that turns it.</summary>
public sealed class SpinWheelUi : Component
{
    [Bound] private SpinWheelView m_wheel = null!;
    [Bound] private Label m_multiplierText = null!, m_costText = null!;
    [Bound] private Picture[] m_currencyIcons = [];
    [Bound] private Button SpinButton = null!, m_multiplierButton = null!;
    [Bound] private Shape[] Dots = [];

    /// <summary>
    /// Index into the config's multipliers; -1 if there are none, and then the multiplier button
    /// does nothing.
    /// </summary>
    private int m_chosenMultiplierIndex = -1;
    /// <summary>
    /// True for the whole of Spin, from before the request until the animation is over.
    /// </summary>
    private bool m_blockSpin;

    private static SpinWheelController Game => SpinWheelController.Instance;
    /// <summary>
    /// ElementAtOrDefault gives 0 for -1 or an index past the end, and anything not above 0 counts
    /// as 1, so there is a usable stake even without a config.
    /// </summary>
    private int Multiplier => Game.Config?.multipliers.ElementAtOrDefault(m_chosenMultiplierIndex) is > 0 and var chosen ? chosen : 1;
    /// <summary>
    /// With a base cost of 20 and the multiplier 5, a turn costs 100.
    /// </summary>
    private double Cost => Multiplier * (Game.Config?.base_cost ?? 0);

    /// <summary>Whether the wheel turns, or is about to.</summary>
    public bool IsBusy => m_blockSpin;

    /// <summary>Told when a turn is paid, and the wheel begins to turn.</summary>
    public event Action? Started;
    /// <summary>Told when the wheel has stopped, and what it has brought can be seen.</summary>
    public event Action? Ended;

    public void Init()
    {
        Object.SetActive(Game.Config != null);
        if (Game.Config is not { } config) return;
        m_wheel.Init(config.slots);
        m_wheel.Dress();
        // An earlier choice survives another Init as long as it fits the new list; otherwise the
        // first multiplier is chosen.
        if (m_chosenMultiplierIndex >= config.multipliers.Length || m_chosenMultiplierIndex < 0)
            m_chosenMultiplierIndex = config.multipliers.Length > 0 ? 0 : -1;
        foreach (var (i, dot) in Dots.Index()) dot.Object.SetActive(i < config.multipliers.Length);
        SetMultiplier();
    }

    public void SetCurrency()
    {
        if (Game.Config == null) return;
        m_multiplierButton.GetComponent<Looks>()!.Set("dear", !Game.Handler.HasBalanceToSpend(Cost));
        // Its picture may have come since.
        foreach (var icon in m_currencyIcons) icon.Art = Game.Handler.GetCurrencyArt();
    }

    private void SetMultiplier()
    {
        m_multiplierText.Text = $"x{Multiplier}";
        m_costText.Text = $"{Cost}";
        Utils.PunchScale(m_costText.Object);
        m_wheel.SetRewardMultiplier(Multiplier);
        foreach (var (i, dot) in Dots.Index()) Views.Set(dot.Object, "color", i == m_chosenMultiplierIndex ? "gold" : "tealLip");
        SetCurrency();
    }

    private bool IsPlayBlock() => m_blockSpin || Game.Handler.IsPlayBlock();

    private void OnMultiplierButtonClick()
    {
        if (m_chosenMultiplierIndex < 0 || IsPlayBlock()) return;
        Game.Assets.Play(asset => asset.m_sfxMultiplierButtonClick, SOUNDS.CLICK_1);
        // Goes round: with 3 multipliers, index 2 is followed by 0.
        m_chosenMultiplierIndex = (m_chosenMultiplierIndex + 1) % Game.Config!.multipliers.Length;
        // Multiplier is worked out from the index that has just moved, so the new stake is
        // counted.
        Count(Multiplier, "spinner_multiplier", "");
        SetMultiplier();
    }

    private static void Count(int value, string kingdom, string phylum) =>
        TW.StatsController.CountV2("button", value, kingdom, phylum, "", Game.TrackingData.ElementAtOrDefault(0) ?? "",
            Game.TrackingData.ElementAtOrDefault(1) ?? "");

    private async Task OnSpinButtonClick()
    {
        if (IsPlayBlock())
        {
            Game.Handler.HandlePlayBlock();
            _ = SpinButton.Frame.ShakeRotation(2, .3f);
            return;
        }
        Game.Assets.Play(asset => asset.m_sfxSpinButtonClick, SOUNDS.CLICK_1);
        // Counted before the balance is checked, so presses that can't be paid are included.
        Count((int)Cost, "spinner_click", Game.Config!.config_key);
        if (!Game.Handler.HasBalanceToSpend(Cost))
        {
            StartRoutine(Game.Handler.ShowInsufficientBalance(Cost));
            return;
        }
        if (Utils.CheckAndShowOfflinePopup()) return;
        await Spin();
    }

    private async Task Spin()
    {
        // Set before the first await, so that a second press during the request is turned away.
        m_blockSpin = true;
        // Kept in a local, so that the handler whose back button is blocked is also the one
        // released in the end.
        var handler = Game.Handler;
        try
        {
            var field = await Utils.SpinUntil(SpinButton.Object, Game.PlayerTap(Multiplier));
            // A field of -1 means no turn. The finally block still runs, so Ended is told here
            // without Started.
            if (field < 0 || !IsRunning) return;
            handler.BlockBackButton(true);
            // PlayerTap has already passed the server's update to the handler, so the mark for a
            // stake that is too dear is set anew.
            SetCurrency();
            Log.Tell(Started);
            await m_wheel.Spin(field);
        }
        finally
        {
            // Cleared before Ended is told, so that listeners who read IsBusy find it false.
            m_blockSpin = false;
            handler.BlockBackButton(false);
            if (this.Exists()) Log.Tell(Ended);
            handler.RefreshUI();
        }
    }
}

/// <summary>A wheel that only shows what the server has drawn: three or four turns, and then the field below the pointer.</summary>
public sealed class SpinWheelView : Component
{
    private const float SecondsPerTurn = 1.5f, SettleTime = .5f, m_arrowTickAngle = 15, ArrowReturn = .2f, Near = 2.5f;

    [Bound] private Frame m_rotateParent = null!, m_arrow = null!;
    [Bound] private SpinWheelField Template = null!, m_highlightSlot = null!;
    [Bound] private Picture m_rim = null!, m_hub = null!, m_pointer = null!;

    private readonly List<SpinWheelField> m_slotInstances = [];
    private SpinWheelSlot[] m_slots = [];
    /// <summary>
    /// m_lastSlotIndex is the position of the last tick, kept so that a tick sounds only on a
    /// change.
    /// </summary>
    private int m_lastSlotIndex = -1, m_multiplier = 1;
    private bool m_isSpinning;

    private static SpinWheelAssets Assets => SpinWheelController.Instance.Assets;

    /// <summary>Dresses the wheel as the event wants it.</summary>
    public void Dress() => (m_rim.Art, m_hub.Art, m_pointer.Art) =
        (Assets.ArtOf(asset => asset.m_rim, "Art/wheel-rim"), Assets.ArtOf(asset => asset.m_hub, "Art/wheel-hub"),
            Assets.ArtOf(asset => asset.m_pointer, "Art/wheel-pointer"));

    /// <summary>
    /// The lower limit of 1 avoids a division by zero while there are no slots.
    /// </summary>
    private float SlotAngle => 360f / Math.Max(1, m_slots.Length);

    public void Init(SpinWheelSlot[] slots)
    {
        // Compares the array itself, not its contents: the same config keeps its fields, while a
        // config read anew builds them again.
        if (ReferenceEquals(slots, m_slots)) return;
        foreach (var slot in m_slotInstances) slot.Object.Destroy();
        m_slotInstances.Clear();
        m_slots = slots;
        foreach (var (i, info) in slots.Index())
        {
            var slot = Views.Copy(Template, m_rotateParent.Object);
            slot.Init(info, SlotAngle);
            // Field 2 of 8 stands at 90 degrees, so turning the parent to -90 brings it to the
            // top.
            slot.Frame.Rotation = SlotAngle * i;
            m_slotInstances.Add(slot);
        }
        m_highlightSlot.Object.SetActive(false);
    }

    public void SetRewardMultiplier(int multiplier)
    {
        m_multiplier = multiplier;
        foreach (var slot in m_slotInstances) slot.SetRewardMultiplier(multiplier);
    }

    public async Task Spin(int slotIndex)
    {
        m_highlightSlot.Object.SetActive(false);
        m_highlightSlot.Init(m_slots[slotIndex], SlotAngle);
        // Without the punch, since the highlight stays hidden until AnimateSlot.
        m_highlightSlot.SetRewardMultiplier(m_multiplier, false);
        // Next leaves out its upper bound, so there are 3 or 4 turns. The offset is at most 0.4 of
        // a field to either side, which keeps the first stop within the drawn field: 18 degrees of
        // the 22.5 that half of 8 fields allows.
        var (turns, offset) = (Random.Shared.Next(3, 5), (Random.Shared.NextSingle() * 2 - 1) * SlotAngle / Near);
        // From where it stands, not from all the turns that it has made.
        m_rotateParent.Rotation %= 360;
        m_isSpinning = true;
        // For field 2 of 8 with 3 turns and an offset of 10, this goes to -1180 in 4.5 seconds;
        // the second rotation then settles on -1170, the middle of the field.
        await m_rotateParent.Rotate(-(offset + turns * 360 + SlotAngle * slotIndex), turns * SecondsPerTurn).Ease(Ease.OutCubic);
        m_isSpinning = false;
        if (!IsRunning) return;
        Assets.Play(asset => asset.m_sfxSpinStop, SOUNDS.LUCKY_SPINNER_SPIN_WIN);
        await m_rotateParent.Rotate(-(turns * 360 + SlotAngle * slotIndex), SettleTime).Ease(Ease.OutBounce);
        if (!IsRunning) return;
        Assets.Play(asset => asset.m_sfxSlotHighlight, null);
        // Isn't awaited: Spin ends while the highlight is still playing.
        m_highlightSlot.AnimateSlot();
    }

    protected override void OnFrame()
    {
        // Only the main turn ticks; the settling is silent.
        if (!m_isSpinning) return;
        // Rotation is negative while the wheel turns, and % keeps the sign: -100 becomes 260.
        var turned = (m_rotateParent.Rotation % 360 + 360) % 360;
        // Half a field is added so that the change falls on the border between fields. With 8
        // fields, 260 gives 6 and 359 gives 8, which wraps to 0. The number runs against the slot
        // order and serves only to notice a change.
        var index = (int)MathF.Floor((SlotAngle / 2 + turned) / SlotAngle) % m_slots.Length;
        if (index == m_lastSlotIndex) return;
        m_lastSlotIndex = index;
        Assets.Play(asset => asset.m_sfxArrowTick, SOUNDS.LUCKY_SPINNER_TICK);
        // Stops the return from the last tick, which would otherwise pull against the new one.
        Tweens.Kill(m_arrow);
        m_arrow.Rotation = m_arrowTickAngle;
        m_arrow.Rotate(0, ArrowReturn).Ease(Ease.Linear);
    }
}

/// <summary>A field of the wheel, at its top.</summary>
public sealed class SpinWheelField : Component
{
    /// <summary>
    /// Measures in a drawing 800 units across: its centre, the radius of the fields, and spare room
    /// for the strokes.
    /// </summary>
    private const float Middle = 400, Radius = 396, Edge = 8;

    [Bound] private Picture m_background = null!;
    [Bound] private Label m_rewardText = null!;
    [Bound] private SceneObject m_rewardParent = null!;
    private SpinWheelSlot info_ = new();

    public void Init(SpinWheelSlot info, float angle)
    {
        info_ = info;
        // A slot without a colour becomes fully transparent; one whose colour can't be converted
        // becomes black.
        var colour = ViewExtension.ConvertStringToColor(info.client?.color ?? "#00000000") ?? SKColors.Black;
        // As large as the field alone: transparent corners cost as much as colours.
        var size = angle >= 180
            ? new Vector2(2 * Middle)
            : new Vector2(2 * MathF.Ceiling(MathF.Sin(angle / 2 * MathF.PI / 180) * Radius + Edge), Middle + Edge);
        m_background.Art = Draw(colour, angle, size);
        // The frame's width stands for 800 units. A field of 45 degrees is drawn 320 by 408, so in
        // a frame 400 wide it measures 160 by 204.
        m_background.Frame.Size = size * Frame.Width / (2 * Middle);
        // Wider fields leave more room for the reward: 45 degrees give about 218, 60 degrees give
        // 297.5.
        m_rewardParent.Frame.Width = angle * 5.3125f - 21.25f;
        // As bright as it looks: orange takes dark numbers.
        var light = .3f * colour.Red + .59f * colour.Green + .11f * colour.Blue;
        // Pure red comes to 76.5 and takes cream; an orange of 255, 165, 0 comes to about 174 and
        // takes ink.
        Views.Set(m_rewardText.Object, "color", light > 150 ? "ink" : "cream");
        SetRewardMultiplier(1, false);
    }

    /// <summary>Draws a field in the colour and the width that the event wants.</summary>
    private static string Draw(SKColor colour, float angle, Vector2 size)
    {
        // Colour and angle settle the whole drawing, size included, so equal fields share one
        // name.
        var path = FormattableString.Invariant($"spinwheel/{colour}/{angle}");
        colour.ToHsl(out var hue, out var saturation, out var light);
        // The colour's text is #AARRGGBB; cutting three characters leaves RRGGBB. Alpha is applied
        // once, as fill-opacity.
        string Of(float brightness) => "#" + $"{SKColor.FromHsl(hue, saturation, Math.Clamp(light + brightness, 0, 100))}"[3..];
        var half = angle / 2 * MathF.PI / 180;
        // Half the field's width at the rim, and the height of its corners: for 45 degrees about
        // 151.5 and 34.1.
        var (x, y) = (MathF.Sin(half) * Radius, Middle - MathF.Cos(half) * Radius);
        // The viewBox cuts the drawing around x = 400, so a picture 320 wide begins at 240.
        // Invariant formatting keeps decimal commas out of the SVG.
        Engine.Art.Give(path, FormattableString.Invariant($"""
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="{Middle - size.X / 2} 0 {size.X} {size.Y}" width="{size.X}" height="{size.Y}">
            <defs><radialGradient id="f" gradientUnits="userSpaceOnUse" cx="400" cy="400" r="396">
              <stop offset=".25" stop-color="{Of(-9)}"/><stop offset=".86" stop-color="{Of(9)}"/>
              <stop offset="1" stop-color="{Of(-9)}"/></radialGradient></defs>
            <path d="M400 400 L{Middle - x} {y} A{Radius} {Radius} 0 {(angle > 180 ? 1 : 0)} 1 {Middle + x} {y}Z"
                fill="url(#f)" fill-opacity="{colour.Alpha / 255f}"/>
            <path d="M400 400 L{Middle - x} {y} M400 400 L{Middle + x} {y}" stroke="#9A4E0E" stroke-width="11"/>
            <path d="M400 400 L{Middle - x} {y} M400 400 L{Middle + x} {y}" stroke="#FFD25E" stroke-width="6"/>
            </svg>
            """));
        return path;
    }

    public void SetRewardMultiplier(int multiplier, bool isSeen = true)
    {
        m_rewardText.Text = Utils.GetShortNumber((long)(info_.Value * multiplier));
        if (isSeen) Utils.PunchScale(m_rewardParent);
    }

    public void AnimateSlot()
    {
        Object.SetActive(true);
        // An earlier run may have been cut off while enlarged.
        Frame.Scale = new(1);
        new Sequence().Append(Frame.Scale(1.2f, .5f).Ease(Ease.OutBounce)).Append(Frame.ShakeRotation(5, .5f, 10).Ease(Ease.OutQuad))
            .Append(Frame.Scale(1, .3f).Ease(Ease.InBack))
            .Append(() => Object.SetActive(false)).Target(this);
    }
}
