using System.Collections;

namespace Common.Extensions;

public static class ComponentExtensions
{
    public static Routine? RunAfterFrame(this Component? owner, Action? action) =>
        owner.Exists() && action != null ? owner.StartRoutine(Later(action)) : null;

    /// <summary>Ends a routine that may be running, and forgets it.</summary>
    public static void StopSafely(ref Routine? routine)
    {
        routine?.Stop();
        routine = null;
    }

    private static IEnumerator Later(Action action)
    {
        yield return null;
        action();
    }
}

public static class UiExtensions
{
    /// <summary>Makes the action the button's only listener.</summary>
    public static void SetClickListener(this Button button, Action onClick)
    {
        button.RemoveListeners();
        button.Clicked += onClick;
    }
}

public static class StringExtensions
{
    public static string SanitizeOrFallback(this string? value, string fallback) => string.IsNullOrWhiteSpace(value) ? fallback : value.Trim();
}

public static class TweenUtils
{
    /// <summary>Ends a motion where it is, and forgets it.</summary>
    public static void CleanupTween(ref Tween? tween)
    {
        tween?.Kill();
        tween = null;
    }
}
