namespace Source.Core.Network.Request;

/// <summary>Base of every answer record. Property names are the JSON keys, in any letter case.</summary>
public class BaseResponse;

/// <summary>Marks a property whose wrong values are expected from the backend and skipped without a log line.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class SuppressErrorLoggingAttribute : Attribute;
