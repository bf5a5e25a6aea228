namespace Vantry.Game;

/// <summary>Which of the two papers to read.</summary>
public sealed class UserAgreementAndPrivacyPolicyFormParam
{
    public const int UserAgreement = 0, PrivacyPolicy = 1;

    public int Mode = UserAgreement;
}
