/*
 * Gives the request classes the path that they hand to their GenericRequest base constructor, as
 * InitRequest does with Init and GamesRequest with Games. The values are compile-time constants,
 * so another assembly that uses one keeps the old text until it is rebuilt.
 */
namespace Source.Network;

/// <summary>Paths of the backend's core calls, and of a few that belong to features.</summary>
public static class ApiEndpoints
{
    /// <summary>
    /// VideoBookRandomRequest spells this path as a literal, so a change here must be repeated
    /// there. The same goes for VideoBookable and VideoBook and their requests.
    /// </summary>
    public const string VideoBookRandom = "video/bookRandom";
    public const string VideoBookable = "video/bookable";
    public const string VideoBook = "video/book";
    public const string VideoReductionBonus = "video/magicWheel";
    public const string Init = "init";
    public const string Heartbeat = "heartbeat";
    public const string JackpotScore = "jackpot/score";
    public const string Bonus = "bonus";
    public const string Play = "play";
    public const string PaymentBarRewardCollect = "payment-bar/reward/collect";
    public const string ShopInitData = "shop/initData";
    public const string BonusesTriggerDailyShopBonus = "bonuses/triggerDailyShopBonus";
    public const string PaymentRedeemCoupon = "payment/redeemCoupon";
    public const string CosmeticItemsActivate = "cosmetic-items/activate";
    public const string CosmeticItemsBuy = "/cosmetic-items/buy";
    public const string CosmeticItemsGet = "cosmetic-items/get";
    public const string PurchaseITunesClose = "purchase/itunes/close";
    public const string PurchaseITunesOpen = "purchase/itunes/open";
    public const string PurchasePlayStoreClose = "purchase/playstore/close";
    public const string PurchasePlayStoreOpen = "purchase/playstore/open";
    public const string PurchaseWindowsStoreClose = "purchase/windows/close";
    public const string PurchaseWindowsStoreOpen = "purchase/windows/open";
    public const string UserSetNewsLetter = "user/setNewsletter";
    public const string UserSetLocale = "user/setLocale";
    /// <summary>
    /// This call and its cancellation go through UserSetRequest, which turns an answer without a
    /// user id into null instead of applying it to the player.
    /// </summary>
    public const string UserDeleteAccount = "user/deleteAccount";
    public const string UserCancelDeleteAccount = "user/cancelDeleteAccount";
    public const string FacebookConnect = "facebookConnect";
    public const string FacebookLogin = "facebookLogin";
    public const string SsoGoogle = "sso/google";
    public const string SsoApple = "sso/apple";
    public const string Login = "login";
    public const string LoginByMigrationToken = "loginByMigrationToken";
    public const string SignUp = "signup";
    public const string QuickSignUp = "quickSignup";
    public const string UserLogin = "userLogin";
    public const string ForgotPassword = "forgotPassword";
    /// <summary>
    /// StoreRestoreIdRequest posts here, and the field it sends is named recoveryId like the path,
    /// not restoreId.
    /// </summary>
    public const string FreshchatSetRestoreId = "fresh-desk/setRecoveryId";
    public const string Games = "games/getAllGames";
    /// <summary>
    /// The answer holds only slugs by row name; the games themselves come from the Games path.
    /// </summary>
    public const string GamesClusters = "games/lobbyClusters";
    public const string OffersTrigger = "offers/trigger";
}
