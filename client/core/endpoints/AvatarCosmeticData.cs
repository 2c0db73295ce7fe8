namespace Source.Network.Endpoints.CosmeticItems;

/// <summary>Something to wear on the avatar. Two records are equal when they name the same item.</summary>
public sealed class AvatarCosmeticData : IEquatable<AvatarCosmeticData>
{
    public enum GroupType { Hat = 2, Frame = 4, Effect = 8, Tournament = 16 }

    public string? ItemSlug { get; set; }
    public GroupType Group { get; set; }
    public string? Status { get; set; }

    /// <summary>Gone once the player owns the item.</summary>
    public PriceShop? Shop { get; set; }

    public bool Equipped => Status == "active";
    public bool Purchased => Shop == null;
    public int JokerPrice => Shop?.JokerPrice ?? 0;

    public bool Equals(AvatarCosmeticData? other) => other != null && ItemSlug == other.ItemSlug;
    public override bool Equals(object? obj) => Equals(obj as AvatarCosmeticData);
    public override int GetHashCode() => ItemSlug?.GetHashCode() ?? 0;

    public sealed class PriceShop
    {
        public int JokerPrice { get; set; }
    }
}
