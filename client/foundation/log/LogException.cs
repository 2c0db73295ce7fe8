namespace TavoNative;

/// <summary>An error that is only reported, never caught for its type.</summary>
public class LogException(string message) : Exception(message);
