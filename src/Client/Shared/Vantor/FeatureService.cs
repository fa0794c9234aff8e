using System.Runtime.CompilerServices;
using Duzu;

namespace Vantor;

/// <summary>
/// Lets code outside an event ask it something. While there is no such event, or when it fails, the answers are as if nothing were on.
/// </summary>
/// <typeparam name="T">The service itself.</typeparam>
/// <typeparam name="THandler">What the event can be asked.</typeparam>
/// <param name="featureUri">The event's address.</param>
public abstract class FeatureService<T, THandler>(string featureUri) : Singleton<T> where T : class where THandler : class
{
    /// <summary>The event's feature in this player's session; null without one.</summary>
    private THandler? RequestSdk => VantorController.Instance.GetFeatureHandler<THandler>(featureUri);

    protected TAnswer? Ask<TAnswer>(Func<THandler, TAnswer> question, TAnswer? otherwise = default, [CallerMemberName] string name = "")
    {
        try { return RequestSdk is { } handler ? question(handler) : otherwise; }
        catch (Exception exception)
        {
            TWLogger.LogException(new InvalidOperationException($"{typeof(T).Name}.{name} {exception.Message}", exception));
            return otherwise;
        }
    }

    protected void Tell(Action<THandler> news, [CallerMemberName] string name = "") => Ask(handler =>
    {
        news(handler);
        return true;
    }, name: name);
}
