using System.Numerics;

namespace Engine;

/// <summary>Brings fingers, wheel and keys to the components that want them. A mouse is a finger.</summary>
public sealed class Pointers(Stage stage)
{
    /// <summary>A press that moves less than this is a tap.</summary>
    public const float Slack = 28;
    private const double HoldTime = .5, DoubleTapTime = .3, HoverTime = .1, WheelTime = .3;
    private const float WheelFades = 5, WheelRemembers = 2;
    /// <summary>More pages than anything has.</summary>
    private const float AllPages = 1000;
    /// <summary>The most seconds that one frame counts between the halves of a double click: what the first half opens may take a while to build.</summary>
    private const double LongFrame = .1;

    private readonly Dictionary<int, Touch> down_ = [];
    private readonly List<Touch> touches_ = [];
    private Touch? lastTap_;
    private double sinceTap_;
    private int framesSinceTap_;
    private bool madeBusy_;
    private Vector2? mouse_;
    private SceneObject? hovered_;
    private double nextHover_;
    private ScrollView? wheeled_;
    private double wheelEnd_, lastWheel_;
    /// <summary>How far the wheel, or fingers on a touchpad, have lately gone sideways, and up or down.</summary>
    private Vector2 wheelWay_;

    /// <summary>The fingers that touched, moved or left in this frame, and those that rest.</summary>
    public IReadOnlyList<Touch> Touches => touches_;

    public SingleTouchModeHandler SingleTouch { get; } = new();

    /// <summary>What the mouse pointer should look like.</summary>
    public PointerShape Shape { get; private set; }

    /// <summary>Escape was pressed, or the device's back key. The last handler comes first and says whether it dealt with it.</summary>
    public event Func<bool>? Back;
    /// <summary>A key was pressed that no text field took.</summary>
    public News<KeyInput> KeyPressed { get; } = new();
    /// <summary>Whether the key that was pressed has turned a page: then it scrolls nothing.</summary>
    internal bool IsKeyTaken { get; set; }
    /// <summary>A key is about to press a control.</summary>
    public News<Control> ControlPressed { get; } = new();

    /// <summary>Who gets the keyboard.</summary>
    public IKeyboard? Focus
    {
        get => focus_;
        set
        {
            if (focus_ == value) return;
            var before = focus_;
            if (before is Control left && (!left.IsRunning || !IsReachable(left))) covered_.Add(left);
            focus_ = value;
            covered_.RemoveAll(opener => opener == value || !opener.Exists());
            var control = value is Control and not TextField ? (Control)value : null;
            if (control != null && !ring_.Exists()) ring_ = FocusRing.Create(stage);
            if (ring_.Exists()) ring_.Follow(control);
            if (before != null) Log.Guard(() => before.OnFocus(false));
            if (value != null) Log.Guard(() => value.OnFocus(true));
        }
    }
    private IKeyboard? focus_;
    private FocusRing? ring_;
    /// <summary>The controls that lost the focus because a window had come before them, such as the one that had opened it.</summary>
    private readonly List<Control> covered_ = [];
    /// <summary>The control that Tab has led to last, until the player scrolls: it may still be on its way into sight.</summary>
    private Control? ledTo_;

    /// <summary>All graphics under a point, the topmost first.</summary>
    public IEnumerable<Graphic> At(Vector2 world) => stage.Renderer.GraphicsAt(world);

    internal void Step(InputQueue inputs)
    {
        touches_.RemoveAll(static t => t.Phase == PointerPhase.Up);
        sinceTap_ += framesSinceTap_++ < 2 ? Math.Min(Clock.RealDelta, LongFrame) : Clock.RealDelta;
        while (inputs.TryTake(out var input))
        {
            stage.Touch();
            // A screen that comes on tells where the pointer lies.
            if (input is not HoverInput { Position: var place } || place != null && place != mouse_) stage.Greet();
            switch (input)
            {
                case PointerInput { Phase: PointerPhase.Down } down: Down(down); break;
                case PointerInput { Phase: PointerPhase.Moved } moved: Move(moved); break;
                case PointerInput { Phase: PointerPhase.Up } up: Up(up); break;
                case HoverInput hover: (mouse_, nextHover_) = (hover.Position, 0); break;
                case PointerInput wheel: Wheel(wheel); break;
                case KeyInput key: Press(key); break;
                case string text: if (focus_ is { } focus) Log.Guard(() => focus.OnText(text)); break;
            }
        }
        foreach (var touch in touches_)
            if (touch is { HasMoved: false, WasHeld: false, Target: { } target } && touch.Phase != PointerPhase.Up && touch.Age >= HoldTime
                && target.GetComponent<IPointerHold>() != null)
            {
                touch.WasHeld = true;
                target.Tell<IPointerHold>(h => h.OnPointerHold(touch));
            }
        if (!down_.ContainsKey(0)) Hover();
    }

    private void Wheel(PointerInput wheel)
    {
        // No fingers go quite straight, and some systems tell of each direction by itself: what counts is where they mostly go.
        wheelWay_ = wheelWay_ * MathF.Exp((float)(lastWheel_ - Clock.RealTime) * WheelFades) + Vector2.Abs(wheel.Wheel);
        lastWheel_ = Clock.RealTime;
        var amount = wheelWay_.X > wheelWay_.Y ? wheel.Wheel with { Y = 0 } : wheel.Wheel with { X = 0 };
        // A fast turn mustn't count so much that the next one, the other way, is lost.
        wheelWay_ *= Math.Min(1, WheelRemembers / wheelWay_.Length());
        if (amount == default) return;
        ledTo_ = null;
        // Whichever view began to scroll goes on, though it reaches its end or another one comes under the mouse.
        var target = amount.Y != 0 && HasWheel(wheeled_) ? wheeled_!.Object : Target<IWheel>(wheel.Position);
        target?.Tell<IWheel>(w => w.OnWheel(amount));
    }

    internal bool HasWheel(ScrollView? view) => view is { IsRunning: true } && view == wheeled_ && Clock.RealTime < wheelEnd_;
    internal void KeepWheel(ScrollView view) => (wheeled_, wheelEnd_) = (view, Clock.RealTime + WheelTime);

    private void Hover()
    {
        // What moves under a mouse at rest is noticed a little later.
        if (nextHover_ > 0 && (mouse_ == null || !stage.NeedsDraw || Clock.RealTime < nextHover_)) return;
        nextHover_ = Clock.RealTime + HoverTime;
        var target = mouse_ is { } place ? TargetAt(place) : null;
        if (target != hovered_)
        {
            hovered_?.Tell<IPointerHover>(h => h.OnPointerHover(false));
            hovered_ = target;
            target?.Tell<IPointerHover>(h => h.OnPointerHover(true));
        }
        Shape = PointerShape.Arrow;
        target?.Tell<IPointerHover>(h => Shape = h.ShapeAt(mouse_!.Value));
    }

    /// <summary>Finds the nearest object that wants such events, from the topmost graphic at a point of the world outwards.</summary>
    private SceneObject? Target<T>(Vector2 world) where T : class
    {
        foreach (var graphic in At(world)) return Around<T>(graphic.Object);
        return null;
    }

    private static SceneObject? Around<T>(SceneObject? item) where T : class
    {
        while (item != null && item.GetComponent<T>() == null) item = item.Parent;
        return item;
    }

    private static SceneObject? Pressed(SceneObject? item)
    {
        while (item != null && !item.Components.Any(static c => c is IPointerDown or IPointerClick or IPointerHold or IPointerUp)) item = item.Parent;
        return item;
    }

    /// <summary>The object that a press at a point of the world would go to.</summary>
    public SceneObject? TargetAt(Vector2 world) => Pressed(At(world).FirstOrDefault()?.Object);

    private void Down(PointerInput input)
    {
        if (down_.ContainsKey(input.Finger) || SingleTouch.IsOn && down_.Count > 0) return;
        var top = At(input.Position).FirstOrDefault()?.Object;
        var target = Pressed(top);
        var isSecondHalf = IsSecondHalf(target, input.Position);
        if (isSecondHalf) target = null;
        var touch = new Touch
        {
            Finger = input.Finger, Position = input.Position, Start = input.Position, StartTime = Clock.RealTime, Target = target,
            DragTarget = top, IsInside = true,
        };
        down_[input.Finger] = touch;
        touches_.Add(touch);
        // A field that has just opened is written into.
        if (!isSecondHalf && focus_ is Component focused && (focused is not TextField || target == null || !target.IsWithin(focused.Object))) Focus = null;
        covered_.Clear();
        target?.Tell<IPointerEnter>(e => e.OnPointerEnter(touch));
        target?.Tell<IPointerDown>(d => d.OnPointerDown(touch));
        // Whatever rolls on by itself stops under a finger.
        Around<IPointerStop>(top)?.Tell<IPointerStop>(s => s.OnPointerStop());
    }

    /// <summary>
    /// Whether a press is only the second half of a double click, and does nothing. That is so when the first half has brought something else under
    /// the finger; and on the same control, when the first half has made the control busy, or a second press would take back the first.
    /// </summary>
    private bool IsSecondHalf(SceneObject? target, Vector2 place)
    {
        if (lastTap_ is not { } last || sinceTap_ >= DoubleTapTime || Vector2.Distance(last.Start, place) >= Slack) return false;
        if (last.Target != target) return true;
        if (!madeBusy_ && target?.GetComponent<Control>() is not { TakesBack: true }) return false;
        // Whoever goes on pressing is still at it.
        (sinceTap_, framesSinceTap_) = (0, 0);
        return true;
    }

    /// <summary>Presses a control by a key, as a finger in its middle would.</summary>
    internal void Click(Control control)
    {
        var middle = control.Frame.ToWorld(control.Frame.Box.Center);
        if (IsSecondHalf(control.Object, middle)) return;
        // What has been scrolled away comes back first: the player doesn't see what they would press.
        if (At(middle).FirstOrDefault()?.Object.IsWithin(control.Object) != true
            && (control != ledTo_ || ScrollView.Around(control).All(view => !view.IsMoving)))
        {
            BringIntoSight(control);
            return;
        }
        ControlPressed.Tell(control);
        Click(control.Object, new() { Position = middle, Start = middle, StartTime = Clock.RealTime, Phase = PointerPhase.Up });
    }

    private void Click(SceneObject target, Touch touch)
    {
        touch.Target = target;
        var control = target.GetComponent<Control>();
        var isFree = control is { IsInteractable: true };
        (lastTap_, sinceTap_, framesSinceTap_, madeBusy_) = (touch, touch.Age, 0, false);
        target.Tell<IPointerClick>(c => c.OnPointerClick(touch));
        madeBusy_ = isFree && !control!.IsInteractable;
    }

    private void Move(PointerInput input)
    {
        if (!down_.TryGetValue(input.Finger, out var touch)) return;
        touch.Phase = PointerPhase.Moved;
        touch.Delta = input.Position - touch.Position;
        touch.Position = input.Position;
        if (mouse_ != null && input.Finger == 0) (mouse_, nextHover_) = (input.Position, 0);
        if (!touch.HasMoved && Vector2.Distance(touch.Position, touch.Start) > Slack)
        {
            touch.HasMoved = true;
            BeginDrag(touch);
        }
        else if (touch is { HasMoved: true, DragTarget: { } dragged }) dragged.Tell<IDraggable>(d => d.OnDrag(touch));

        if (touch.Target is not { IsDestroyed: false } target) return;
        var isInside = target.Frame.Contains(touch.Position);
        if (isInside == touch.IsInside) return;
        touch.IsInside = isInside;
        if (isInside) target.Tell<IPointerEnter>(e => e.OnPointerEnter(touch));
        else target.Tell<IPointerExit>(e => e.OnPointerExit(touch));
    }

    private static void BeginDrag(Touch touch)
    {
        var direction = touch.Position - touch.Start;
        var item = Around<IDraggable>(touch.DragTarget);
        while (item != null && !Accepts(item.GetComponent<IDraggable>()!, direction)) item = Around<IDraggable>(item.Parent);
        touch.DragTarget = item;
        if (item == null) return;
        // The drag takes the finger away from what it pressed.
        if (touch.Target != item) LetGo(touch);
        item.Tell<IDraggable>(d => d.OnDragBegin(touch));
        item.Tell<IDraggable>(d => d.OnDrag(touch));
    }

    /// <summary>Takes a finger away from what it pressed: lifting it does nothing there.</summary>
    private static void LetGo(Touch touch)
    {
        if (touch.Target is not { IsDestroyed: false } target) return;
        target.Tell<IPointerUp>(u => u.OnPointerUp(touch));
        if (touch.IsInside) target.Tell<IPointerExit>(e => e.OnPointerExit(touch));
        touch.Target = null;
    }

    /// <summary>Takes fingers and keyboard away from an object that leaves the player's sight, and all in it.</summary>
    public void Leave(SceneObject item)
    {
        LetGo(held => held.IsWithin(item));
        if (focus_ is Component focused && focused.Object.IsWithin(item)) Focus = null;
        Forget(item);
    }

    /// <summary>Takes the fingers away from all that they press or drag: a window that has opened covers it.</summary>
    public void LetGo()
    {
        LetGo(static _ => true);
        // A double click that has begun there ends on the window, and isn't meant for it.
        foreach (var touch in down_.Values) (lastTap_, sinceTap_, framesSinceTap_, madeBusy_) = (touch, touch.Age, 0, false);
    }

    private void LetGo(Func<SceneObject, bool> isMeant)
    {
        foreach (var touch in down_.Values.ToArray())
        {
            if (touch.DragTarget is { IsDestroyed: false } dragged && isMeant(dragged))
            {
                if (touch.HasMoved) dragged.Tell<IDraggable>(d => d.OnDragEnd(touch));
                touch.DragTarget = null;
            }
            if (touch.Target is { } target && isMeant(target)) LetGo(touch);
        }
    }

    /// <summary>Forgets what had the focus in an object, which has left the player's sight or shows something else: Tab doesn't go back there.</summary>
    internal void Forget(SceneObject item) => covered_.RemoveAll(opener => opener.Object.IsWithin(item));

    private static bool Accepts(IDraggable draggable, Vector2 direction)
    {
        var accepts = false;
        Log.Guard(() => accepts = draggable.AcceptsDrag(direction));
        return accepts;
    }

    private void Up(PointerInput input)
    {
        if (!down_.ContainsKey(input.Finger)) return;
        Move(input with { Phase = PointerPhase.Moved });
        down_.Remove(input.Finger, out var touch);
        touch!.Phase = PointerPhase.Up;
        if (touch is { HasMoved: true, DragTarget: { IsDestroyed: false } dragged }) dragged.Tell<IDraggable>(d => d.OnDragEnd(touch));
        if (touch.Target is not { IsDestroyed: false } target) return;
        target.Tell<IPointerUp>(u => u.OnPointerUp(touch));
        // A finger may wander on a button, as long as nothing else took it for a drag.
        if (touch.IsInside && !touch.WasHeld) Click(target, touch);
        if (touch.IsInside) target.Tell<IPointerExit>(e => e.OnPointerExit(touch));
    }

    private void Press(KeyInput key)
    {
        if (key.Key == Key.Tab) { FocusNext(key.Shift); return; }
        if (key.Key == Key.Escape && focus_ is TextField) { Focus = null; return; }
        var taken = false;
        if (focus_ is { } focus && HasWay(focus)) Log.Guard(() => taken = focus.OnKey(key));
        if (taken) return;
        if (key.Key == Key.Escape) GoBack();
        else
        {
            (IsKeyTaken, ledTo_) = (false, null);
            KeyPressed.Tell(key);
            if (!IsKeyTaken) Scroll(key.Key);
        }
    }

    /// <summary>Scrolls what lies in the middle of the window, as the wheel would there.</summary>
    private void Scroll(Key key)
    {
        var (way, isPage) = key switch
        {
            Key.Up => (new Vector2(0, 1), false),
            Key.Down => (new(0, -1), false),
            Key.Left => (new(-1, 0), false),
            Key.Right => (new(1, 0), false),
            Key.PageUp => (new(0, 1), true),
            Key.PageDown => (new(0, -1), true),
            Key.Home => (new(0, AllPages), true),
            Key.End => (new(0, -AllPages), true),
            _ => default,
        };
        if (way != default) Target<ScrollView>(Vector2.Zero)?.GetComponent<ScrollView>()!.Turn(way, isPage);
    }

    /// <summary>
    /// Hands the keyboard to the next control that can be reached, in the order of the tree; from the last to the first. When the window with the focus
    /// has closed, that's the control that had opened it.
    /// </summary>
    public void FocusNext(bool backwards = false)
    {
        var all = stage.Scenes.FindComponents<Control>().Where(c => c is { TakesFocus: true, IsRunning: true }).ToList();
        if (backwards) all.Reverse();
        var opener = focus_ == null ? covered_.FindLast(control => all.Contains(control) && IsReachable(control)) : null;
        var start = (focus_ ?? opener) is Control now ? all.IndexOf(now) : -1;
        for (var i = opener == null ? 1 : 0; i <= all.Count; i++)
            if (all[(start + i) % all.Count] is { IsInteractable: true } next && IsReachable(next))
            {
                BringIntoSight(next);
                next.Focus();
                ledTo_ = next;
                return;
            }
    }

    private static void BringIntoSight(Control control)
    {
        foreach (var view in ScrollView.Around(control)) view.EnsureVisibility(control.Object);
    }

    /// <summary>Whether keys reach the focus: none go to a button that is covered meanwhile. What is typed still goes to its field.</summary>
    private bool HasWay(IKeyboard focus) => focus is TextField or not Control || IsReachable((Control)focus);

    /// <summary>Whether a finger could reach the middle of a component, after scrolling if need be: it's in the window, and nothing covers it.</summary>
    internal bool IsReachable(Component component)
    {
        var (item, place) = (component.Object, component.Frame.ToWorld(component.Frame.Box.Center));
        // What is scrolled away can be scrolled back, as long as nothing covers the view.
        foreach (var view in ScrollView.Around(component))
            if (view.Reach(place) is var seen && seen != place) (item, place) = (view.Object, seen);
        return stage.Shows(place) && At(place).FirstOrDefault()?.Object.IsWithin(item) == true;
    }

    /// <summary>What the back key does.</summary>
    public void GoBack()
    {
        // What has opened the window that may close now would be pressed by the next key, unasked: Tab leads back there.
        if (focus_ is { } focus && !HasWay(focus)) Focus = null;
        foreach (var handler in Back?.GetInvocationList().Reverse() ?? [])
        {
            var isDone = false;
            Log.Guard(() => isDone = ((Func<bool>)handler)());
            if (isDone) return;
        }
    }
}

/// <summary>Ignores all fingers but the first, as long as anybody has asked for that.</summary>
public sealed class SingleTouchModeHandler
{
    private int _lockCount;

    internal bool IsOn => _lockCount > 0;

    public void Acquire() => _lockCount++;
    public void Release() => _lockCount = Math.Max(0, _lockCount - 1);
}

/// <summary>Told when a finger comes down on the object, or on anything in it: what rolls on by itself stops.</summary>
internal interface IPointerStop { void OnPointerStop(); }

internal static class PointerTargets
{
    /// <summary>Calls all components of an object that listen to something; one that throws doesn't keep it from the others.</summary>
    public static void Tell<T>(this SceneObject target, Action<T> call) where T : class
    {
        foreach (var component in target.Components.ToArray())
            if (component is T listener && component.IsRunning) Log.Guard(() => call(listener));
    }
}
