from tarvik._mail import IMAPPath, IMAPQuery, QueryEnum
