namespace TW;

/// <summary>What went wrong in the SDK.</summary>
public class TWException : Exception
{
    public TWException() { }
    public TWException(string message) : base(message) { }
    public TWException(string message, Exception? inner) : base(message, inner) { }
    public TWException(string message, Exception? inner, ApiError? apiError) : base(message, inner) => this.apiError = apiError;

    /// <summary>What the server said, when it was a server that failed.</summary>
    public ApiError? apiError { get; }
}
