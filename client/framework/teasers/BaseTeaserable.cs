using Engine;

namespace Source.Core.Teasers;

/// <summary>Something that can offer teasers of each kind: every feature is one.</summary>
public abstract class BaseTeaserable : Component;
