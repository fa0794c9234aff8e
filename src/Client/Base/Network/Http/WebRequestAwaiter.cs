using System.Runtime.CompilerServices;

namespace Duzu;

/// <summary>Makes "await request" send a web request and go on when it is done, on the same thread as before. Its outcome is in the request.</summary>
public sealed class WebRequestAwaiter(Task<WebRequest> asyncOp) : INotifyCompletion
{
    public bool IsCompleted => asyncOp.IsCompleted;
    public void GetResult() { }
    public void OnCompleted(Action continuation) => asyncOp.GetAwaiter().OnCompleted(continuation);
}
