/*
 * Holds the SDK's exception type, with the usual constructors, and two small data classes for an
 * error text and a version number.
 */
namespace TW;

/// <summary>What went wrong in the SDK.</summary>
public class TWException : Exception
{
    public TWException() { }
    public TWException(string message) : base(message) { }
    public TWException(string message, Exception? inner) : base(message, inner) { }
}

public sealed class ErrorResponse
{
    public string error = "";
}

public sealed class ServerConfig
{
    public int version;
}
