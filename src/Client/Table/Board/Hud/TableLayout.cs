using System.Numerics;

namespace Duzu;

/// <summary>
/// Places what belongs to the table. An upright window has the seats above and below the board; a broad one has them beside it, and a
/// larger board.
/// </summary>
public sealed class TableLayout : Component
{
    /// <summary>The room between the table and the edges of the window, and around the seats.</summary>
    private const float Edge = 44, Gap = 24;
    private const float LargestSeat = 1.25f;
    /// <summary>How many times larger the board must get for the seats to move beside it.</summary>
    private const float LeastGrowth = 1.1f;
    /// <summary>How far the middle of a yard is from the edge of the board, as a part of its height.</summary>
    private const float MiddleOfYard = .21f;
    /// <summary>Room for the hand that points at the die.</summary>
    private const float AboveAdvice = 130;
    /// <summary>The room between the lower seats and the foot, and the least distance of the foot from the edge of the window.</summary>
    private const float ForTasks = 112, LowestFoot = 20;
    /// <summary>The room that the title leaves to the button before it.</summary>
    private const float BesideMenu = 176;
    /// <summary>The room between the title and the upper seats, for what a game counts there.</summary>
    private const float BelowTitle = 66;
    /// <summary>The width of coins and cash beside each other.</summary>
    private const float Purse = 416;

    [Bound] public Frame Head = null!;
    [Bound] private Frame Title = null!;
    [Bound] private Frame Balances = null!;
    [Bound] private Frame Foot = null!;
    [Bound] public Frame Advice = null!;

    private ComponentHolder holder_ = null!;
    private Vector2 window_;
    /// <summary>The height that a banner takes of the window.</summary>
    private float banner_;
    private readonly List<Frame> atOwnSeat_ = [];
    /// <summary>What has opened last at the player's own seat; once that is closed, what is still open below it.</summary>
    public Frame? AtOwnSeat => atOwnSeat_.FindLast(part => part.Object.IsActive) ?? atOwnSeat_.LastOrDefault();
    private Frame? onAdvice_;
    /// <summary>What explains something at the table: news wait until it has gone.</summary>
    internal TableHint? Hint { get; set; }

    protected override void OnCreated()
    {
        holder_ = Object.GetComponentInParent<ComponentHolder>()!;
        Toast.Above = () => this.Exists() ? Advice : null;
        NewsPlace.OfScene = () => this.Exists() ? ForNews : null;
    }

    protected override void OnStarted() => Arrange();
    protected override void OnFrame() => Arrange();

    private void Arrange()
    {
        var window = new Vector2(Stage.ScreenSize.X + 2 * Stage.SideWidth, Stage.ScreenSize.Y);
        var banner = BannerAdsController.Instance.GetBannerAdsHeight();
        if (window == window_ && banner == banner_) return;
        var isNew = window_ == default;
        (window_, banner_) = (window, banner);
        var (board, seat) = (holder_.boardComponent.Frame.Size, holder_.PlayerController.playerComponents_[0].Frame.Size);
        var growth = Math.Min((window.Y - 2 * Edge) / board.Y, (window.X - 2 * (seat.X + 2 * Gap)) / board.X);
        if (growth < LeastGrowth) PlaceAround();
        else PlaceBeside(growth, board, seat);
        holder_.InGameHudComponent.CheckForBottomExperiment(isBroad: growth >= LeastGrowth);
        // Whatever was on its way arrives at the new places.
        if (isNew || GameController.Instance.Game == null) return;
        ActionStackAllPawn.Create().RunAction();
        holder_.UpdateInviteButtons();
    }

    /// <summary>Places the seats above and below the board, and shares out the height that is left.</summary>
    private void PlaceAround()
    {
        const float tableHeight = 1740, aroundTable = 48;
        Frame.Width = Stage.ScreenSize.X;
        var height = window_.Y - banner_;
        var edge = Edge + Math.Max(0, (height - tableHeight - Head.Height - Foot.Height - 2 * (Edge + aroundTable)) / 6);
        Head.AnchoredPosition = new(0, -banner_ - Math.Min(edge, (height - tableHeight) / 2 - Head.Height - BelowTitle));
        // The player's tasks find room above it.
        Foot.AnchoredPosition = new(0, Math.Min(edge, Math.Max(LowestFoot, (height - tableHeight) / 2 - Foot.Height - ForTasks)));
        (Title.AnchoredPosition, Title.Scale) = (default, Vector2.One);
        (Balances.Width, Balances.AnchoredPosition, Balances.Scale) = (Head.Width, default, Vector2.One);
        (Advice.AnchoredPosition, Advice.Width, Advice.Scale) = (default, 912, Vector2.One);
        (holder_.PlayerController.Frame.Size, holder_.PlayerController.Frame.AnchoredPosition) = (new(Stage.CanvasWidth, tableHeight), new(0, -banner_ / 2));
        Grow(holder_.boardComponent, 1);
        PlaceSeats(1, 0);
    }

    /// <summary>Places each seat beside its own quarter of the board, and the line that tells what to do below the player's own.</summary>
    private void PlaceBeside(float growth, Vector2 board, Vector2 seat)
    {
        board *= growth;
        var seatScale = Math.Min(LargestSeat, ((window_.X - board.X) / 2 - 2 * Gap) / seat.X);
        seat *= seatScale;
        Frame.Width = board.X + 2 * (seat.X + 2 * Gap);
        Head.AnchoredPosition = new(0, -Edge);
        var titleScale = Math.Min(1, (Gap + seat.X - BesideMenu) / Title.Width);
        Title.Scale = new(titleScale);
        Title.AnchoredPosition = new(-Frame.Width / 2 + Gap + seat.X - Title.Width * titleScale / 2, 0);
        Balances.Width = seat.X + 2 * Gap;
        var purseScale = Math.Min(1, (Balances.Width - BesideMenu) / Purse);
        (Balances.AnchoredPosition, Balances.Scale) = (new(-BesideMenu * (1 - purseScale), 0), new(purseScale));
        (holder_.PlayerController.Frame.Size, holder_.PlayerController.Frame.AnchoredPosition) = (new(Frame.Width, board.Y), default);
        Grow(holder_.boardComponent, growth);
        var fromEdge = MiddleOfYard * board.Y - seat.Y / 2;
        PlaceSeats(seatScale, fromEdge);
        (Advice.Width, Advice.Scale) = (seat.X / seatScale, new(seatScale));
        Advice.AnchoredPosition = new(-Frame.Width / 2 + Gap + seat.X / 2, 0);
        Foot.AnchoredPosition = new(0, (window_.Y - board.Y) / 2 + fromEdge - AboveAdvice - Foot.Height);
    }

    /// <summary>
    /// Puts what opens for a while where it covers no seat and no pawn: over the line that tells what to do or, in a broad window,
    /// above the player's own seat.
    /// </summary>
    /// <param name="part">What opens.</param>
    /// <param name="broad">Its height in a broad window.</param>
    /// <returns>Whether the window is broad: the part is narrower and higher there.</returns>
    public bool PlaceAtOwnSeat(Frame part, float broad = 380)
    {
        atOwnSeat_.RemoveAll(other => other == part || !other.Object.IsActive);
        atOwnSeat_.Add(part);
        const float upright = 216, aboveSeat = 32;
        var seats = holder_.PlayerController.playerComponents_;
        var (own, above) = (seats[0].Frame.WorldBounds, seats[1].Frame.WorldBounds);
        if (!IsBeside)
        {
            (part.Scale, part.Size) = (Vector2.One, new(Advice.Width, upright));
            part.Position = new(Advice.Position.X, Math.Max(Advice.Position.Y + 10, (upright - window_.Y) / 2 + LowestFoot));
            return false;
        }
        var scale = own.Width / seats[0].Frame.Width;
        (part.Scale, part.Size) = (new(scale), new(own.Width / scale, broad));
        part.Position = new(own.Center.X, Math.Min((own.Top + above.Y) / 2, own.Top + (broad / 2 + aboveSeat) * scale));
        return true;
    }

    /// <summary>Whether the seats stand beside the board.</summary>
    private bool IsBeside => holder_.PlayerController.playerComponents_[0].Frame.WorldBounds.Right <= holder_.boardComponent.Frame.WorldBounds.X;

    /// <summary>Gives a part the place of the line that tells what to do, as long as it's shown.</summary>
    public void TakeAdvice(Frame part) => onAdvice_ = part;

    /// <summary>Puts a question in the place of the line that tells what to do, which has nothing to say in others' turns.</summary>
    public void PlaceOnAdvice(Frame part)
    {
        TakeAdvice(part);
        (part.Scale, part.Width) = (Advice.Scale, Advice.Width);
        part.Position = Advice.WorldBounds.Center;
    }

    /// <summary>Whether nothing else has the place of the line that tells what to do. In a broad window what had it may be open elsewhere.</summary>
    public bool IsAdviceFreeFor(Frame? part) =>
        onAdvice_ == part || onAdvice_ is not { Object.IsActive: true } || !onAdvice_.WorldBounds.Overlaps(Advice.WorldBounds);

    /// <summary>Puts a small offer that stays into the corner that the buttons leave free or, in a broad window, above the player's own seat.</summary>
    /// <returns>False while something else has opened there.</returns>
    public bool PlaceOffer(Frame offer)
    {
        const float aboveSeat = 32, fromEdge = 32;
        var (own, head) = (holder_.PlayerController.playerComponents_[0].Frame.WorldBounds, Head.WorldBounds);
        if (!IsBeside)
        {
            (offer.Scale, offer.Position) = (Vector2.One, new(head.Right - fromEdge - offer.Width / 2, head.Center.Y));
            return true;
        }
        var scale = own.Width / offer.Width;
        (offer.Scale, offer.Position) = (new(scale), new(own.Center.X, own.Top + (aboveSeat + offer.Height / 2) * scale));
        return AtOwnSeat is not { Object.IsActive: true };
    }

    /// <summary>
    /// Places a round button of a side game: between the line that tells what to do and its neighbours or, in a broad window, across the board.
    /// </summary>
    /// <param name="button">A button that is 120 wide.</param>
    /// <param name="side">-1 for the left one of two buttons, 1 for the right one.</param>
    public void PlaceBesideAdvice(Frame button, int side)
    {
        const float room = 132, narrow = 912 - 2 * room;
        var board = holder_.boardComponent.Frame.WorldBounds;
        if (Advice.WorldBounds.Right < board.X) button.Position = new(board.Right + (side < 0 ? 1 : 2) * room, Advice.Position.Y);
        else
        {
            Advice.Width = narrow;
            button.Position = Advice.Position + new Vector2(side * (narrow + room) / 2, 0);
        }
    }

    /// <summary>
    /// The place for news of other things, as soon as nothing has opened there, and nothing is being explained: above the player's own seat, or below it.
    /// </summary>
    private NewsPlace.Spot? ForNews
    {
        get
        {
            const float aboveSeat = 24, belowSeat = 16;
            if (Hint is { Object.IsActive: true } || AtOwnSeat is { Object.IsActive: true }) return null;
            if (holder_.PlayerController.playerComponents_ is not [var seat, var next, ..]) return null;
            var (own, advice) = (seat.Frame.WorldBounds, Advice.WorldBounds);
            if (!IsBeside && !IsAdviceFreeFor(null)) return null;
            var (x, width, from, to) = IsBeside
                ? (own.X, own.Width, own.Top + aboveSeat, next.Frame.WorldBounds.Y - aboveSeat)
                : (advice.X, advice.Width, Foot.WorldBounds.Y, own.Y - belowSeat);
            return new(new(x, from, width, to - from), Rises: true);
        }
    }

    /// <summary>Whether something that can wait may open at the player's own seat: it lets everything else go first.</summary>
    public bool IsOwnSeatFreeFor(Frame part) =>
        (AtOwnSeat == null || AtOwnSeat == part || !AtOwnSeat.Object.IsActive) && (IsBeside || !NewsPlace.IsTaken);

    private void PlaceSeats(float scale, float fromEdge)
    {
        foreach (var seat in holder_.PlayerController.playerComponents_)
        {
            var frame = seat.Frame;
            Grow(seat, scale);
            frame.AnchoredPosition = new(frame.AnchoredPosition.X, frame.AnchorMin.Y == 0 ? fromEdge : -fromEdge);
        }
    }

    /// <summary>Makes a part larger. Its pictures are drawn for the new size, not stretched.</summary>
    private static void Grow(Component part, float scale) => part.GetComponent<Canvas>()!.WorldUnits = scale;
}
