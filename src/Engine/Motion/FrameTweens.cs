using System.Numerics;

namespace Engine;

/// <summary>Motions of frames. Their target, to find them by, is the frame.</summary>
public static class FrameTweens
{
    /// <summary>Moves a frame to a point of the world.</summary>
    public static Tween Move(this Frame frame, Vector2 to, float seconds) => Tween.To(() => frame.Position, v => frame.Position = v, to, seconds).Target(frame);
    public static Tween MoveLocal(this Frame frame, Vector2 to, float seconds) =>
        Tween.To(() => frame.LocalPosition, v => frame.LocalPosition = v, to, seconds).Target(frame);
    public static Tween MoveLocalX(this Frame frame, float to, float seconds) =>
        Tween.To(() => frame.LocalPosition.X, v => frame.LocalPosition = new(v, frame.LocalPosition.Y), to, seconds).Target(frame);
    public static Tween MoveAnchored(this Frame frame, Vector2 to, float seconds) =>
        Tween.To(() => frame.AnchoredPosition, v => frame.AnchoredPosition = v, to, seconds).Target(frame);
    public static Tween MoveAnchoredX(this Frame frame, float to, float seconds) =>
        Tween.To(() => frame.AnchoredPosition.X, v => frame.AnchoredPosition = new(v, frame.AnchoredPosition.Y), to, seconds).Target(frame);
    public static Tween MoveAnchoredY(this Frame frame, float to, float seconds) =>
        Tween.To(() => frame.AnchoredPosition.Y, v => frame.AnchoredPosition = new(frame.AnchoredPosition.X, v), to, seconds).Target(frame);

    /// <summary>Moves on by that much from wherever it is; several at once add up.</summary>
    public static Tween MoveBy(this Frame frame, Vector2 by, float seconds)
    {
        var made = Vector2.Zero;
        return Tween.To(static () => Vector2.Zero, v => { frame.AnchoredPosition += v - made; made = v; }, by, seconds).Target(frame);
    }

    public static Tween Scale(this Frame frame, float to, float seconds) => frame.Scale(new Vector2(to), seconds);
    public static Tween Scale(this Frame frame, Vector2 to, float seconds) => Tween.To(() => frame.Scale, v => frame.Scale = v, to, seconds).Target(frame);
    /// <summary>Turns a frame to an angle in degrees, the way the numbers say: from 0 to 720 is two turns.</summary>
    public static Tween Rotate(this Frame frame, float to, float seconds) => Tween.To(() => frame.Rotation, v => frame.Rotation = v, to, seconds).Target(frame);
    public static Tween Resize(this Frame frame, Vector2 to, float seconds) =>
        Tween.To(() => frame.SizeDelta, v => frame.SizeDelta = v, to, seconds).Target(frame);

    /// <summary>Hops to a point of the world.</summary>
    public static Tween Jump(this Frame frame, Vector2 to, float height, int hops, float seconds) =>
        Shape(frame, seconds, () => frame.Position, v => frame.Position = v, (from, way) => MotionShapes.Jump(from, to, height, hops, way), Ease.Linear);

    /// <summary>Moves a frame from where it is through points of the world.</summary>
    public static Tween MoveThrough(this Frame frame, IReadOnlyList<Vector2> points, float seconds, bool curved = true)
    {
        Func<float, Vector2>? path = null;
        return Shape(frame, seconds, () => frame.Position, v => frame.Position = v,
            (from, way) => (path ??= MotionShapes.Through([from, .. points], curved))(way));
    }

    /// <summary>Changes a frame's scale as if by a blow: it grows by that much, and swings back to what it was.</summary>
    /// <param name="vibrato">Swings a second.</param>
    /// <param name="elasticity">How far it swings back beyond its place, 0 to 1.</param>
    public static Tween PunchScale(this Frame frame, Vector2 by, float seconds, int vibrato = 10, float elasticity = 1) =>
        Shape(frame, seconds, () => frame.Scale, v => frame.Scale = v, Punch(by, seconds, vibrato, elasticity), Ease.Linear);

    public static Tween ShakeRotation(this Frame frame, float degrees, float seconds, int vibrato = 20) =>
        Shape(frame, seconds, () => frame.Rotation, v => frame.Rotation = v,
            (from, way) => from + degrees * MotionShapes.Shake(way, (int)(vibrato * seconds)).X, Ease.Linear);

    private static Func<Vector2, float, Vector2> Punch(Vector2 by, float seconds, int vibrato, float elasticity) =>
        (from, way) => from + by * MotionShapes.Punch(way, (int)(vibrato * seconds), elasticity);

    private static Tween Shape<T>(Frame frame, float seconds, Func<T> read, Action<T> write, Func<T, float, T> shape, Ease? ease = null) =>
        new ValueTween<T>(seconds, read, write, shape, ease).Target(frame);
}
